import type { IncomingHttpHeaders } from 'node:http'
import { describePlayerPage } from '../../src/profile/public/page-head.ts'
import { findOrigin } from './exchange.ts'
import type { Settings } from './settings.ts'

/** What a messenger shows of a link: it reads the page's head and runs none of its scripts. */
export type PageHead = ReturnType<typeof describePlayerPage>

const PLAYER_PAGE = /^\/player\/([\da-f]{8}(?:-[\da-f]{4}){3}-[\da-f]{12})\/?$/i
/** The page itself is worth more than its head. */
const PATIENCE_MS = 1500

/** The head of a page that tells of somebody; null for all others. It says what any visitor may read. */
export async function findPageHead(
  path: string,
  headers: IncomingHttpHeaders,
  settings: Settings,
): Promise<PageHead | null> {
  const id = PLAYER_PAGE.exec(path)?.[1]
  const backend = settings.backendUrl || process.env.BACKEND_URL
  if (!id || !backend) return null
  try {
    const columns = 'id,name,avatar_url,elo_rating,games_played,wins'
    const response = await fetch(`${backend}/rest/v1/players?select=${columns}&id=eq.${id}`, {
      headers: { apikey: settings.backendAnonKey },
      signal: AbortSignal.timeout(PATIENCE_MS),
    })
    const [player] = response.ok ? await response.json() : []
    return player ? describePlayerPage(player, findOrigin(headers)) : null
  } catch (error) {
    console.warn(`[Pages] no head for ${path}:`, error)
    return null
  }
}

const escapeText = (text: string) =>
  text.replaceAll('&', '&amp;').replaceAll('"', '&quot;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')

const REPLACED =
  /<title>[^<]*<\/title>|<meta\s[^>]*(?:name|property)="(?:description|og:(?:title|description|image[\w:]*)|twitter:card)"[^>]*>/g

/** Puts a head in the place of the application's own. A portrait is no wide banner, so the small kind of card. */
export function writePageHead(page: string, { title, description, image }: PageHead): string {
  const tags = [
    `<title>${escapeText(title)}</title>`,
    `<meta name="description" content="${escapeText(description)}">`,
    `<meta property="og:title" content="${escapeText(title)}">`,
    `<meta property="og:description" content="${escapeText(description)}">`,
    `<meta property="og:image" content="${escapeText(image)}">`,
    '<meta name="twitter:card" content="summary">',
  ]
  return page.replace(REPLACED, '').replace('</head>', () => `${tags.join('')}</head>`)
}
