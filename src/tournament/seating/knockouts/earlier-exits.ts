import { eliminate, type PlacedEntry } from '../ending/places.ts'
import { isInPlay } from '../entries/entries.ts'

type Entry = PlacedEntry & { seat_number: number | null }

/** Somebody was brought back only to be put out again, by another player or as another one: then his time holds. */
export interface EarlierExit<T extends Entry = Entry> {
  /** Who was brought back. */
  returned: T
  at: string
  /** The place of then, and that of now. */
  place: number
  placeNow: number
  /** It is the same player, put out again at once. */
  isLikely: boolean
}

const MINUTE = 60_000
/** Time to find somebody again in a full hall; after that it is more likely that he goes out just now. */
const AT_ONCE_MS = 3 * MINUTE
const OWN_MS = 15 * MINUTE

const placeAt = <T extends Entry>(entries: T[], { id }: T, at: string) =>
  eliminate(entries, id, at).find((entry) => entry.id === id)?.final_position ?? 0

/** As of when he may be put out instead of now; undefined where his place would be the same. */
export function findEarlierExit<T extends Entry>(
  entries: T[],
  leaving: T,
  now: number,
): EarlierExit<T> | undefined {
  const hasGoneOut = (from: number, to = Number.POSITIVE_INFINITY) =>
    entries.some(({ eliminated_at }) => {
      const at = Date.parse(eliminated_at ?? '')
      return at > from && at < to
    })
  const isAtOnce = ({ back_at }: T) => now - Date.parse(back_at ?? '') < AT_ONCE_MS
  const mayStandFor = (returned: T) => {
    const [outAt, backAt] = [returned.was_out_at, returned.back_at].map((at) => Date.parse(at ?? ''))
    // Whom a slip of the finger had put out for a moment has lost no place.
    if (!outAt || !backAt || !isInPlay(returned) || !hasGoneOut(outAt, backAt)) return false
    if (returned.id === leaving.id) return now - backAt < OWN_MS
    // Whoever went out next was put out in his place, or the matter was closed.
    const isSettled =
      hasGoneOut(backAt) || entries.some((entry) => entry.eliminated_at === returned.was_out_at)
    return isAtOnce(returned) && !isSettled
  }
  const back = entries.filter(mayStandFor)
  const returned = back.find(({ id }) => id === leaving.id) ?? back.at(-1)
  if (!returned?.was_out_at) return undefined
  const at = returned.was_out_at
  const place = placeAt(entries, leaving, at)
  const placeNow = placeAt(entries, leaving, new Date(now).toISOString())
  const isLikely = returned.id === leaving.id && isAtOnce(returned)
  return place === placeNow ? undefined : { returned, at, place, placeNow, isLikely }
}
