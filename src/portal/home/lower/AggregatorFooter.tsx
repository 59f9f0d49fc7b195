/*
 * Closes the front page with a band that invites to the club catalogue, columns of links within
 * the portal, and a way to the platform's own site for clubs. The band depends on whether the site
 * has the catalogue page; the columns are fixed data passed to the shared footer layout.
 */
import { Button } from '@mantine/core'
import { ExternalLink } from 'lucide-react'
import { Link } from 'react-router'
import { BESIDE, FooterColumn, FooterColumns } from '@/core/shell/footer/FooterColumns.tsx'
import { platformName } from '@/core/site/platform-name.ts'
import { useSite } from '@/core/site/site.ts'
import { getSiteAddress } from '@/core/site/site-mode.ts'
import classes from './AggregatorFooter.module.css'

/**
 * Handed on whole: this component doesn't test these paths with `hasScreen`, as it does for the
 * band.
 */
const COLUMNS = [
  {
    heading: 'Навигация',
    links: [
      { to: '/tournaments', label: 'Турниры' },
      { to: '/rating', label: 'Рейтинг' },
      { to: '/cross-rating', label: 'Кросс-рейтинг' },
      { to: '/clans', label: 'Клубы' },
      { to: '/calendar', label: 'Календарь' },
      { to: '/map', label: 'Карта' },
    ],
  },
  {
    heading: 'Информация',
    links: [
      { to: '/about', label: 'О проекте' },
      { to: '/blog', label: 'Блог' },
      { to: '/gallery', label: 'Галерея' },
      { to: '/terms', label: 'Оферта' },
      { to: '/privacy', label: 'Конфиденциальность' },
    ],
  },
]

/** The end of the front page: the ways to all other pages. */
export default function AggregatorFooter() {
  const { hasScreen } = useSite()
  // The platform's address is worked out from the browser's current `location` while rendering, so
  // this needs a browser. It is a plain anchor and not a router link, since it points to another
  // site.
  return (
    <footer className={classes.footer}>
      {hasScreen('/clans') && (
        <div className={classes.band}>
          <div>
            <h2>Найдите свой клуб</h2>
            <p>Все покерные клубы Москвы и расписание турниров</p>
          </div>
          <Button component={Link} to="/clans" variant="default">
            Каталог клубов
          </Button>
        </div>
      )}
      <FooterColumns caption="Агрегатор покера" columns={COLUMNS}>
        <FooterColumn heading="Для клубов">
          <a href={getSiteAddress('platform', '/', location)} {...BESIDE}>
            {platformName()} <ExternalLink size={14} aria-hidden />
          </a>
        </FooterColumn>
      </FooterColumns>
    </footer>
  )
}
