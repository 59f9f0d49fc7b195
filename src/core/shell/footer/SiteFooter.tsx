/*
 * Ends a page with the site's name, its rights notice and a row of links. The notice comes from
 * the shared hook, so its wording and year are settled there and not here.
 */
import { Link } from 'react-router'
import { siteName } from '../../site/platform-name.ts'
import { useSite } from '../../site/site.ts'
import { useSiteNotice } from '../notices/use-site-notice.ts'
import classes from './SiteFooter.module.css'

/**
 * Each address is both where the link leads and what `hasScreen` is asked about.
 */
const LINKS = [
  { to: '/terms', label: 'Оферта' },
  { to: '/privacy', label: 'Конфиденциальность' },
  { to: '/about', label: 'О нас' },
]

/**
 * On a club's own site only the links remain.
 */
export function SiteFooter() {
  const { isClubSite, hasScreen } = useSite()
  const notice = useSiteNotice()
  return (
    <footer className={classes.footer}>
      {!isClubSite && (
        <p>
          <strong>{siteName()}</strong>
          <span>{notice}</span>
        </p>
      )}
      <nav aria-label="О сайте">
        {LINKS.filter(({ to }) => hasScreen(to)).map(({ to, label }) => (
          <Link key={to} to={to}>
            {label}
          </Link>
        ))}
      </nav>
    </footer>
  )
}
