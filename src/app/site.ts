import { type ComponentType, lazy } from 'react'
import { matchPath } from 'react-router'
import type { Site } from '@/core/site.ts'
import { getClubSubdomain, getCustomDomain, getSiteMode } from '@/core/site-mode.ts'
import { routes } from './routes.ts'

export interface Screen {
  path: string
  Screen: ComponentType
}

interface OpenedSite extends Site {
  isClubSite: boolean
  screens: Screen[]
}

/** What the address of a page load opens. */
export function openSite(): OpenedSite {
  const mode = getSiteMode()
  const isClubSite = Boolean(getClubSubdomain() || getCustomDomain())
  const table = isClubSite
    ? routes.shared.filter((route) => route.isOnClubSites)
    : [...routes.shared, ...routes[mode]]
  return {
    mode,
    isClubSite,
    screens: table.map(({ path, load }) => ({ path, Screen: lazy(load) })),
    hasScreen: (path) => path === '/' || table.some((route) => matchPath(route.path, path)),
  }
}
