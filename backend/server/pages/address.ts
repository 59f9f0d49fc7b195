import type { IncomingHttpHeaders } from 'node:http'
import { matchPath } from 'react-router'
import { ROUTES } from '../../../src/app/routes.ts'
import { isCardPath } from '../../../src/cms/invitations/card-address.ts'
import type { SiteKind } from '../../../src/core/site/site.ts'
import {
  getClubSubdomain,
  getCustomDomain,
  getSiteMode,
  SITE_DOMAINS,
  type SiteMode,
} from '../../../src/core/site/site-mode.ts'
import { BLOG, POST_PARAMETER, postAddress } from '../../../src/portal/blog/page-head.ts'
import { findOrigin } from '../exchange.ts'
import type { Settings } from '../settings.ts'

/** What a request for a page asks for. */
export interface PageAddress {
  /** With the page's own path, as people share it. */
  href: string
  /** The article that is open over the blog. */
  post: string | null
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
  ROUTES.find((row) => row.sites.includes(site) && matchPath(row.path, path))

export function readAddress(
  path: string,
  search: string,
  headers: IncomingHttpHeaders,
  settings: Settings,
): PageAddress {
  const origin = findOrigin(headers)
  const place = { hostname: new URL(origin).hostname, search }
  const domains = {
    portal: settings.portalDomain || SITE_DOMAINS.portal,
    platform: settings.platformDomain || SITE_DOMAINS.platform,
    hosting: settings.hostingDomain || SITE_DOMAINS.hosting,
  }
  const mode = getSiteMode(place, domains)
  const subdomain = getClubSubdomain(place, domains)
  const customDomain = getCustomDomain(place, domains)
  const ownPath = isCardPath(path) ? path + search : path
  const post = path === BLOG ? new URLSearchParams(search).get(POST_PARAMETER) : null
  return {
    href: new URL(post ? postAddress({ id: post }) : ownPath, origin).href,
    post,
    origin,
    path,
    mode,
    subdomain,
    customDomain,
    isKnown: Boolean(subdomain || customDomain) || Boolean(findRoute(mode, path)),
  }
}
