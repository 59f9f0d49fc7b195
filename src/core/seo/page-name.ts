import { getSiteAddress, type SiteMode } from '../site/site-mode.ts'
import { findSitePage } from './pages.ts'

/** What a page is called, however people came to it, and whether search engines may have it. */
export interface PageName {
  address: string
  isFindable: boolean
}

const PLAYER = /^\/player\/[^/]+$/

/** The name of a page of the platform or the portal. */
export function nameSitePage(mode: SiteMode, opened: string): PageName {
  const url = new URL(opened)
  const path = url.pathname.replace(/(.)\/+$/, '$1')
  const page = findSitePage(mode, 'path', path)
  if (!page && !PLAYER.test(path)) return { address: opened, isFindable: false }
  // Marks of advertisers, searches and what lies open over a page make no other page of it.
  const chosen = page?.parameter && url.searchParams.get(page.parameter)
  const own = chosen ? `${path}?${page.parameter}=${encodeURIComponent(chosen)}` : path
  return { address: new URL(getSiteAddress(mode, own, url), url).href, isFindable: true }
}
