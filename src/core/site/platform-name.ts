import { given } from './settings.ts'
import { getSiteMode, type SiteMode } from './site-mode.ts'

/** The keys of their names among the console's public settings. */
export const SITE_NAMES: Record<SiteMode, string> = { platform: 'site_title', aggregator: 'portal_title' }

/** Until their operator has named them. */
export const UNNAMED: Record<SiteMode, string> = { platform: 'Tavrello', aggregator: 'Кортаро' }

const names = given.siteNames ?? { ...UNNAMED }

const openMode = globalThis.location ? getSiteMode(globalThis.location) : 'platform'

/** What the platform is called on screens and in what it sends. A page comes with it; servers are told. */
export const platformName = () => names.platform

/** What the portal of all clubs is called, wherever it is spoken of. */
export const portalName = () => names.aggregator

/** What the open site is called, or another one. */
export const siteName = (mode: SiteMode = openMode) => names[mode]

export function nameSites(find: (key: string) => string | null | undefined) {
  for (const mode of ['platform', 'aggregator'] as const)
    names[mode] = find(SITE_NAMES[mode])?.trim() || UNNAMED[mode]
}
