import { createLogger } from '../logger.ts'
import { BACKEND_URL, LEGACY_BACKEND_URL } from '../site/settings.ts'

const log = createLogger('AvatarResolver')

const drawn = (name: string, count: number): Record<number, string> =>
  Object.fromEntries(
    Array.from({ length: count }, (_, index) => [index + 1, `/assets/${name}-${index + 1}.png`]),
  )

/** The portraits that come with the application, by number. Players store their address. */
export const POKER_AVATAR_IMAGES = drawn('poker-avatar', 24)
export const MAFIA_AVATAR_IMAGES = drawn('mafia-avatar', 10)

const FAMILIES = { poker: POKER_AVATAR_IMAGES, mafia: MAFIA_AVATAR_IMAGES }

/** The same portrait for the same player on every screen; without a seed any of them. */
export function pickAvatarByHash(seed?: string | null, chance = Math.random()): string {
  const count = Object.keys(POKER_AVATAR_IMAGES).length
  let sum = Math.floor(chance * count)
  if (seed) {
    sum = 0
    for (let index = 0; index < seed.length; index++) sum += seed.charCodeAt(index)
  }
  return POKER_AVATAR_IMAGES[(sum % count) + 1] as string
}

type Reference = string | null | undefined

const isAbsolute = (reference: string) => /^https?:\/\//.test(reference)

/** The address of a player's picture, whichever build of the application stored it. */
export function resolveAvatarUrl(reference: Reference, seed?: string | null): string {
  if (!reference) return pickAvatarByHash(seed)
  if (isAbsolute(reference)) {
    const earlier = `${LEGACY_BACKEND_URL}/storage/v1/`
    return reference.startsWith(earlier)
      ? `${BACKEND_URL}/storage/v1/${reference.slice(earlier.length)}`
      : reference
  }
  for (const [family, pictures] of Object.entries(FAMILIES)) {
    const number = new RegExp(`${family}-avatar-(\\d+)`, 'i').exec(reference)?.[1]
    const picture = pictures[Number(number)]
    if (picture) return picture
  }
  // A picture of an earlier build, whose files are gone.
  if (/^\/assets\/.*-/.test(reference) && reference.includes('.png')) {
    log.warn('no such picture any more:', reference)
    return pickAvatarByHash(seed)
  }
  return reference
}

/** Where the file store's addresses lead, whatever server they name. */
export const STORED_FILES = '/storage/v1/object/public/'

/** Each upload adds the time to the address, so that browsers load it anew; only the last one counts. */
function keepLastTime(path: string): string {
  const times = path.match(/\?t=\d+/g) ?? []
  return times.length > 1 ? path.slice(0, path.indexOf('?t=')) + times.at(-1) : path
}

/** The address of any stored picture; empty when there is none and no player to draw one for. */
export function resolveImageUrl(reference: Reference, seed?: string | null): string {
  if (!reference) return seed ? pickAvatarByHash(seed) : ''
  if (reference.startsWith('data:')) return reference
  if (!isAbsolute(reference)) return resolveAvatarUrl(reference, seed)
  const path = reference.indexOf(STORED_FILES)
  if (path < 0 || /^https?:\/\/t\.me\//.test(reference)) return reference
  return BACKEND_URL + keepLastTime(reference.slice(path))
}
