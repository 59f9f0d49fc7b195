import type { Tables } from '../core/backend/database.types.ts'

export interface ClubApp {
  /** Without one, what the club has set for its app doesn't count. */
  clubId: string | undefined
  clubName: string
  primaryColor: string
  logoUrl: string | null
  /** Where the installed app opens. */
  startUrl: string
}

/** On a host of its own a club is all there is. */
export const appOf = (
  club: Pick<Tables<'clans'>, 'id' | 'name' | 'primary_color' | 'logo_url'>,
  hasOwnHost: boolean,
): ClubApp => ({
  clubId: club.id,
  clubName: club.name,
  primaryColor: club.primary_color || '#141414',
  logoUrl: club.logo_url,
  startUrl: hasOwnHost ? '/' : `/club/${club.id}`,
})

/** What a club has set for its app, by key. */
export type AppContent = Partial<Record<string, string | null>>

const toAbsolute = (address: string, origin: string) =>
  /^(http|data:)/.test(address) ? address : `${origin}/${address.replace(/^\//, '')}`

export function findAppIcon({ logoUrl }: ClubApp, content: AppContent, origin: string): string | null {
  const picture = content.pwa_icon_url || logoUrl
  return picture ? toAbsolute(picture, origin) : null
}

/** Lets a club's pages be installed as an app of the club's own. */
export function buildManifest(app: ClubApp, content: AppContent, origin: string) {
  const { clubName, primaryColor, startUrl } = app
  const picture = findAppIcon(app, content, origin)
  const icon = (size: number) => ({
    src: picture ?? `${origin}/pwa-${size}.png`,
    sizes: `${size}x${size}`,
    type: 'image/png',
  })
  return {
    name: content.pwa_name || clubName,
    short_name: content.pwa_short_name || clubName,
    description: content.pwa_description || `${clubName} — покерный клуб`,
    id: startUrl,
    start_url: origin + startUrl,
    scope: `${origin}/`,
    display: 'standalone',
    display_override: ['standalone', 'minimal-ui'],
    orientation: 'portrait',
    theme_color: primaryColor,
    background_color: '#141414',
    prefer_related_applications: false,
    categories: ['games', 'entertainment'],
    lang: 'ru',
    icons: [icon(192), { ...icon(512), purpose: 'any maskable' }],
  }
}

/** Where the server keeps the manifest of a club, for browsers that ask before the page runs. */
export const servedManifest = (clubId: string | undefined) =>
  clubId ? `/manifest.json?club=${clubId}` : '/manifest.json'
