import { type ComponentProps, createContext, type ReactNode, use } from 'react'
import entrance from '@/ui/surfaces/entrance.module.css'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { SeoHead } from '../seo/SeoHead.tsx'
import { useSite } from '../site/site.ts'
import { SiteFooter } from './footer/SiteFooter.tsx'
import { CookieNotice } from './notices/CookieNotice.tsx'
import classes from './PublicPage.module.css'
import { MobileHeader } from './phone/MobileHeader.tsx'
import { PullToRefresh } from './phone/PullToRefresh.tsx'

/** Inside an app with a header and a navigation of its own, a page brings neither. */
export const IsInApp = createContext(false)

interface PublicPageProps {
  /** Named after what stands on the page. */
  width: 'form' | 'player' | 'text' | 'list' | 'public' | 'console'
  /** What browsers, search engines and messengers are told. */
  head?: ComponentProps<typeof SeoHead>
  /** The front page of the site. On a club's own it shows the club itself, and phones find the footer here. */
  isFront?: boolean
  /** Shows what changes while people look: a pull from the top reads it again. */
  isRefreshable?: boolean
  /** Navigation beside the page, where there is room; it names the site in the header's place. */
  sidebar?: ReactNode
  /** Above both columns. */
  top?: ReactNode
  /** Beside the content where there is room, otherwise below it. */
  aside?: ReactNode
  /** In place of the site's own. */
  footer?: ReactNode
  children: ReactNode
}

/**
 * The frame of every page that visitors read:
 *
 *     <PublicPage width="list" head={{ pageSlug: 'tournaments' }} aside={<Filters />}>…</PublicPage>
 */
export function PublicPage(props: PublicPageProps) {
  const {
    width,
    head,
    isFront,
    isRefreshable,
    sidebar,
    top,
    aside,
    footer = <SiteFooter />,
    children,
  } = props
  const { isClubSite } = useSite()
  const isInApp = use(IsInApp)
  const isWide = useScreen('desktop')
  const column = (content: ReactNode) => (
    <div className={`${classes.column} ${entrance.series}`}>{content}</div>
  )
  const page = (
    <div className={`${classes.page} ${entrance.page}`}>
      {top && <div className={classes.top}>{top}</div>}
      <main>{column(children)}</main>
      {aside && <aside>{column(aside)}</aside>}
    </div>
  )
  if (isInApp)
    return (
      <div className={classes.frame} data-width={width} data-in-app>
        {page}
      </div>
    )
  const frame = (
    <div className={classes.frame} data-width={width}>
      {head && <SeoHead {...head} />}
      <MobileHeader hidesBrand={sidebar ? isWide : isFront && isClubSite} />
      {isRefreshable ? <PullToRefresh>{page}</PullToRefresh> : page}
      <div className={classes.footer} data-front={isFront || undefined}>
        {footer}
      </div>
      <CookieNotice />
    </div>
  )
  if (!sidebar) return frame
  return (
    <div className={classes.beside}>
      {sidebar}
      {frame}
    </div>
  )
}
