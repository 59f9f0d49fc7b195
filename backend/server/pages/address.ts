import type { IncomingHttpHeaders } from 'node:http'
import { matchPath } from 'react-router'
import { ADDRESSES } from '../../../src/app/addresses.ts'
import { nameSitePage, type PageName } from '../../../src/core/seo/page-name.ts'
import type { SiteKind } from '../../../src/core/site/site.ts'
import {
  getClubSubdomain,
  getCustomDomain,
  getSiteMode,
  type SiteMode,
} from '../../../src/core/site/site-mode.ts'
import { BLOG, POST_PARAMETER } from '../../../src/portal/blog/page-head.ts'
import { findOrigin } from '../http/exchange.ts'

const CLUB_LISTS = ['/clans', '/map']

/** What a request for a page asks for. */
export interface PageAddress extends PageName {
  /** The article that is open over the blog. */
  post: string | null
  /** The club that is open over the catalogue or the map. */
  openClub: string | null
  origin: string
  path: string
  mode: SiteMode
  /** The host is a club's own. */
  subdomain: string | null
  customDomain: string | null
  /** Whether a screen answers there. A club's host answers everywhere. */
  isKnown: boolean
}

export const findRoute = (site: SiteKind, path: string) =>
  ADDRESSES.find((row) => row.sites.includes(site) && matchPath(row.path, path))

export function readAddress(path: string, search: string, headers: IncomingHttpHeaders): PageAddress {
  const origin = findOrigin(headers)
  const place = { hostname: new URL(origin).hostname, search }
  const mode = getSiteMode(place)
  const subdomain = getClubSubdomain(place)
  const customDomain = getCustomDomain(place)
  return {
    ...nameSitePage(mode, new URL(path + search, origin).href),
    post: path === BLOG ? new URLSearchParams(search).get(POST_PARAMETER) : null,
    openClub: CLUB_LISTS.includes(path) ? new URLSearchParams(search).get('club') : null,
    origin,
    path,
    mode,
    subdomain,
    customDomain,
    isKnown: Boolean(subdomain || customDomain) || Boolean(findRoute(mode, path)),
  }
}
