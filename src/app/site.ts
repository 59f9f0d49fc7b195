import { matchPath } from 'react-router'
import { lazyScreen } from '@/core/site/lazy-screen.tsx'
import type { AppRoute, Site } from '@/core/site/site.ts'
import { getClubSubdomain, getCustomDomain, getSiteMode } from '@/core/site/site-mode.ts'
import { optional } from '@/ui/feedback/optional.tsx'
import { ROUTES } from './routes.ts'

const OwnTools = optional(async () => (await import('@/club/OwnTools.tsx')).OwnTools)

export const ClubDomainApp = lazyScreen(() => import('./ClubDomainApp.tsx'))

/** What the address of a page load opens. */
export function openSite(): Site {
  const mode = getSiteMode(location)
  const isClubSite = Boolean(getClubSubdomain(location) || getCustomDomain(location))
  const routes = ROUTES.filter(({ sites }) => sites.includes(isClubSite ? 'club' : mode))
  const findIn = (rows: AppRoute[], path: string) => rows.find((row) => matchPath(row.path, path))
  const findRoute = (path: string) => findIn(routes, path)
  return {
    mode,
    isClubSite,
    findRoute,
    isFullScreen: (path) => isClubSite || Boolean((findRoute(path) ?? findIn(ROUTES, path))?.isFullScreen),
    // A club's own site answers at every address that is not among the routes.
    hasScreen: (path) => path === '/' || Boolean(findRoute(path)),
    OwnTools,
  }
}

/** The code of what this page load draws first. Where it doesn't come, the screen says so in its place. */
export const fetchFirstScreen = ({ isClubSite, findRoute }: Site) =>
  Promise.all([isClubSite && ClubDomainApp.fetch(), findRoute(location.pathname)?.Screen.fetch()]).catch(
    () => {},
  )
