import { matchPath } from 'react-router'
import type { Site } from '@/core/site.ts'
import { getClubSubdomain, getCustomDomain, getSiteMode } from '@/core/site-mode.ts'
import { ROUTES } from './routes.ts'

/** What the address of a page load opens. */
export function openSite(): Site {
  const mode = getSiteMode()
  const isClubSite = Boolean(getClubSubdomain() || getCustomDomain())
  const routes = ROUTES.filter(({ sites }) => sites.includes(isClubSite ? 'club' : mode))
  const findRoute = (path: string) => routes.find((route) => matchPath(route.path, path))
  return {
    mode,
    isClubSite,
    routes,
    findRoute,
    // A club's own site answers at every address that is not among the routes.
    hasScreen: (path) => path === '/' || Boolean(findRoute(path)),
  }
}
