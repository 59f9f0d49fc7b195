import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { ClubRecord } from '../../../src/club/served-club.ts'
import { type AppContent, appOf, buildManifest } from '../../../src/club-site/app-manifest.ts'
import { nameSitePage } from '../../../src/core/seo/page-name.ts'
import { listSitePages } from '../../../src/core/seo/pages.ts'
import { siteName } from '../../../src/core/site/platform-name.ts'
import { findRoute, type PageAddress } from './address.ts'
import { findHead, type Reader } from './find-head.ts'

const DISALLOWED = ['/admin', '/api', '/auth', '/club-admin']

/** Each host has a robots.txt and a sitemap of its own. */
export const writeRobots = ({ origin }: PageAddress) =>
  [
    'User-agent: *',
    'Allow: /',
    ...DISALLOWED.map((path) => `Disallow: ${path}`),
    'Crawl-delay: 1',
    '',
    'User-agent: Yandex',
    'Allow: /',
    ...DISALLOWED.map((path) => `Disallow: ${path}`),
    'Clean-param: utm_source&utm_medium&utm_campaign&utm_content&utm_term',
    'Clean-param: fbclid&gclid&yclid',
    'Crawl-delay: 1',
    '',
    `Sitemap: ${origin}/sitemap.xml`,
    '',
  ].join('\n')

/** The pages of a host that their editors don't keep from search engines. */
export async function writeSitemap(address: PageAddress, read: Reader): Promise<string> {
  const { subdomain, customDomain } = address
  const find = subdomain || customDomain ? findClubPages : findSitePages
  const places = (await find(address, read)).map((page) => `<url><loc>${page}</loc></url>`)
  return `<?xml version="1.0" encoding="UTF-8"?>\n<urlset xmlns="http://www.sitemaps.org/schemas/sitemap/0.9">${places.join('')}</urlset>\n`
}

/** A club's site is one page to a stranger: the rest stands behind its sign-in. */
async function findClubPages(address: PageAddress, read: Reader): Promise<string[]> {
  const { head } = await findHead(address, read)
  return head.robots.startsWith('noindex') ? [] : [`${address.origin}/`]
}

async function findSitePages({ origin, mode }: PageAddress, read: Reader): Promise<string[]> {
  const rows = await read<{ page_slug: string }[]>('cms_seo', 'select=page_slug&robots_meta=like.noindex*')
  const kept = new Set(rows.map(({ page_slug }) => page_slug))
  return listSitePages()
    .filter(({ sites, path, slug }) => sites.includes(mode) && findRoute(mode, path) && !kept.has(slug))
    .map(({ path }) => nameSitePage(mode, origin + path).address)
}

/** The app of the platform or the portal, as their operator calls it. */
export async function writeOwnManifest({ mode }: PageAddress, folder: string): Promise<string> {
  const built = JSON.parse(await readFile(join(folder, 'manifest.json'), 'utf8'))
  return JSON.stringify({ ...built, name: siteName(mode), short_name: siteName(mode) })
}

/** The club's own app, which a phone installs from its pages whether or not anybody has signed in there. */
export async function writeClubManifest(
  club: ClubRecord,
  { origin, subdomain, customDomain }: PageAddress,
  read: Reader,
): Promise<string> {
  const rows = await read<{ content_key: string; content_value: string | null }[]>(
    'club_content',
    `select=content_key,content_value&clan_id=eq.${club.id}&content_type=eq.pwa&is_active=eq.true`,
  )
  const content: AppContent = Object.fromEntries(rows.map((row) => [row.content_key, row.content_value]))
  return JSON.stringify(buildManifest(appOf(club, Boolean(subdomain || customDomain)), content, origin))
}
