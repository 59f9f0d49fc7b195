/*
 * Ends a page with a line about rights and a short row of links. The site's mode picks the brand
 * from the defaults, and the brand fills both the bold name and the fallback notice. A club's site
 * drops that line and keeps the links.
 */
import { Link } from 'react-router'
import { SITE_DEFAULTS } from '../seo/site-defaults.ts'
import { useCmsContent } from '../site/cms-content.ts'
import { useSite } from '../site/site.ts'
import classes from './SiteFooter.module.css'

const LINKS = [
  { to: '/terms', label: 'Оферта' },
  { to: '/privacy', label: 'Конфиденциальность' },
  { to: '/about', label: 'О нас' },
]

/**
 * Links whose address has no screen on this site are left out.
 */
export function SiteFooter() {
  const { mode, isClubSite, hasScreen } = useSite()
  const { getContent } = useCmsContent('footer')
  const { brand } = SITE_DEFAULTS[mode]
  return (
    <footer className={classes.footer}>
      {!isClubSite && (
        <p>
          <strong>{brand}</strong>
          <span>
            {getContent('copyright', `© ${new Date().getFullYear()} ${brand}. Все права защищены.`)}
          </span>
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
