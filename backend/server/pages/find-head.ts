import type { IncomingHttpHeaders } from 'node:http'
import { describeClubPage } from '../../../src/club/page-head.ts'
import { type ClubRecord, clubKey, clubOfHost, hostKey } from '../../../src/club/served-club.ts'
import { readPosts } from '../../../src/cms/blog/posts.ts'
import { describeCardPage, isCardPath } from '../../../src/cms/invitations/card-address.ts'
import { namingHeaders } from '../../../src/core/backend/naming-headers.ts'
import { readTexts, type StoredText, TEXT_COLUMNS } from '../../../src/core/content/page-texts.ts'
import { textsKey } from '../../../src/core/content/texts-key.ts'
import type { ServedAnswers } from '../../../src/core/reading/served-answers.ts'
import { composePageHead, type PageHead, type StoredHead } from '../../../src/core/seo/page-head.ts'
import { findSitePage } from '../../../src/core/seo/pages.ts'
import { describePost } from '../../../src/portal/blog/page-head.ts'
import { describePlayerPage } from '../../../src/profile/public/page-head.ts'
import { safeLink } from '../../../src/ui/text/safe-link.ts'
import type { Settings } from '../settings.ts'
import { findRoute, type PageAddress } from './address.ts'

export interface FoundHead {
  head: PageHead
  icon?: string
  /** Whose page it is. */
  club?: ClubRecord
  /** What the page would ask for first. */
  answers?: ServedAnswers
  /** The site with whose address this one is mixed up, such as `club.ru` for `www.club.ru`. */
  movedTo?: string
  /** Nothing is there: the page says so, and search engines are told by the status. */
  isMissing?: boolean
}

/** The page itself is worth more than its head. */
const PATIENCE_MS = 1500
const PAGE_OF_ONE = /^\/(club|player)\/([^/]+)\/?$/
const UUID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i

/** Reads what any visitor may read: rows of a table, or what a function answers to its arguments. */
export type Reader = <Answer>(path: string, query: string | object) => Promise<Answer>

/** What is asked for somebody's page counts for his line. */
export function createReader(settings: Settings, headers: IncomingHttpHeaders): Reader {
  return async <Answer>(path: string, query: string | object) => {
    const backend = settings.backendUrl || process.env.BACKEND_URL
    if (!backend) throw new Error('There is no backend yet')
    const isCall = typeof query === 'object'
    const response = await fetch(`${backend}/rest/v1/${path}${isCall ? '' : `?${query}`}`, {
      method: isCall ? 'POST' : 'GET',
      headers: {
        apikey: settings.backendAnonKey,
        ...(!isCall && namingHeaders(query)),
        'x-forwarded-for': String(headers['x-forwarded-for'] ?? ''),
        'content-type': 'application/json',
      },
      body: isCall ? JSON.stringify(query) : undefined,
      signal: AbortSignal.timeout(PATIENCE_MS),
    })
    if (!response.ok) throw new Error(`${path} answered ${response.status}`)
    return (await response.json()) as Answer
  }
}

const HEAD_COLUMNS = 'meta_title,meta_description,meta_keywords,og_title,og_description,og_image'

/** The head of the page at an address, and whether there is one. */
export async function findHead(address: PageAddress, read: Reader): Promise<FoundHead> {
  const { path, subdomain, customDomain } = address
  if (!subdomain && !customDomain) return findSiteHead(address, read)
  const club = await findClubHead(clubOfHost(subdomain, customDomain), address, read)
  if (club.isMissing && customDomain) {
    const other = customDomain.startsWith('www.') ? customDomain.slice(4) : `www.${customDomain}`
    const found = await read<ClubRecord | null>('rpc/open_club', { p_custom_domain: other })
    return found ? { ...club, movedTo: address.origin.replace(customDomain, other) } : club
  }
  // Beside the club stand some of the platform's pages, which tell of themselves.
  if (club.isMissing || !address.isFindable || !findRoute('club', path)) return club
  const other = await findSiteHead(address, read)
  return { ...club, ...other, answers: [club, other].flatMap(({ answers = [] }) => answers) }
}

async function findSiteHead(address: PageAddress, read: Reader): Promise<FoundHead> {
  const { mode, path } = address
  const [, kind, id = ''] = PAGE_OF_ONE.exec(path) ?? []
  if (!address.isKnown || (kind && !UUID.test(id))) return missing(address)
  if (kind === 'club') return findClubHead({ p_id: id }, address, read)
  if (kind === 'player') return findPlayerHead(id, address, read)
  if (isCardPath(path)) return { head: describeCardPage(address) }
  if (address.post) return findPostHead(address.post, address, read)

  const page = findSitePage(mode, 'path', path)
  if (!page) return { head: plainHead(address) }
  // Whoever is sent the link reads which club it means.
  const club =
    UUID.test(address.openClub ?? '') && (await findClubHead({ p_id: address.openClub }, address, read))
  if (club && !club.isMissing) return { head: club.head }
  const [[stored], texts] = await Promise.all([
    read<StoredHead[]>(
      'cms_seo',
      `select=${HEAD_COLUMNS},canonical_url,robots_meta&page_slug=eq.${page.slug}`,
    ),
    readPageTexts([page.slug, ...BELOW_PAGES], 'neq.posts', read),
  ])
  return {
    head: composePageHead({
      ...address,
      stored: stored && { ...stored, og_image: absolute(stored.og_image, address) },
      texts: texts.get(page.slug),
      page,
    }),
    answers: [...texts].map(([slug, shown]) => [textsKey(slug), shown]),
  }
}

/** What stands below each page. */
const BELOW_PAGES = ['contact', 'footer']

/** By page, also for those without any. */
async function readPageTexts(slugs: readonly string[], keys: string, read: Reader) {
  const rows = await read<(StoredText & { page_slug: string })[]>(
    'cms_content',
    `select=page_slug,${TEXT_COLUMNS.replaceAll(' ', '')}&page_slug=in.(${slugs})&content_key=${keys}&is_active=eq.true&is_sample=eq.false&order=id`,
  )
  return new Map(slugs.map((slug) => [slug, readTexts(rows.filter(({ page_slug }) => page_slug === slug))]))
}

/** What a page gets whose head could not be read. */
export const plainHead = (address: PageAddress): PageHead =>
  composePageHead({ ...address, page: findSitePage(address.mode, 'path', address.path) })

const missing = (address: PageAddress): FoundHead => ({
  head: composePageHead({ ...address, isFindable: false }),
  isMissing: true,
})

/** Messengers take no address without a host, and nothing that could run. */
function absolute(link: string | null, { origin }: PageAddress): string | null {
  if (!link || !URL.canParse(link, origin)) return null
  return safeLink(new URL(link, origin).href) ?? null
}

async function findClubHead(asked: object, address: PageAddress, read: Reader): Promise<FoundHead> {
  const club = await read<ClubRecord | null>('rpc/open_club', asked)
  const { mode, subdomain, customDomain } = address
  const isAtHome = Boolean(subdomain || customDomain)
  // The portal keeps quiet about clubs that don't want to stand there.
  if (!club || (mode === 'aggregator' && !isAtHome && !club.is_public)) return missing(address)
  const { icon, ...head } = describeClubPage(club, address)
  const answers: ServedAnswers = [[clubKey(club.id), club]]
  if (isAtHome) answers.push([hostKey(clubOfHost(subdomain, customDomain)), club.id])
  return { head, icon, club, answers }
}

async function findPlayerHead(id: string, address: PageAddress, read: Reader): Promise<FoundHead> {
  const [player] = await read<Parameters<typeof describePlayerPage>[0][]>('rpc/get_person', {
    p_player_id: id,
  })
  if (!player) return missing(address)
  return { head: composePageHead({ ...address, page: describePlayerPage(player, address.origin) }) }
}

async function findPostHead(id: string, address: PageAddress, read: Reader): Promise<FoundHead> {
  const list = await read<string | null>('rpc/blog_posts', `p_id=${encodeURIComponent(id)}`)
  // The older form has no list of its own.
  const texts =
    list === null ? (await readPageTexts(['blog'], 'like.post_*', read)).get('blog') : { posts: list }
  const post = readPosts(texts ?? {}).find((one) => one.id === id)
  if (!post) return missing(address)
  return { head: composePageHead({ ...address, page: describePost(post, address.origin) }) }
}
