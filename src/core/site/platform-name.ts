import { given } from './settings.ts'

/** Its key among the console's public settings. */
export const PLATFORM_NAME = 'site_title'

/** Until its operator has named it. */
export const UNNAMED = 'Tavrello'

let name = given.platformName || UNNAMED

/** What the platform is called on screens and in what it sends. A page comes with it; servers are told. */
export const platformName = () => name

export function namePlatform(set: string | null | undefined) {
  name = set?.trim() || UNNAMED
}
