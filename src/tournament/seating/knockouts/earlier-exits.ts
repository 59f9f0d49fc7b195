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

/** The place of whoever goes out as of then, and that of now. */
export function getPlaces<T extends Entry>(entries: T[], { id }: T, at: string, now: string) {
  const placeOf = (at: string) =>
    eliminate(entries, id, at).find((entry) => entry.id === id)?.final_position ?? 0
  return { place: placeOf(at), placeNow: placeOf(now) }
}

/** As of when he may be put out instead of now; undefined where his place would be the same. */
export function findEarlierExit<T extends Entry>(
  entries: T[],
  leaving: T,
  now: number,
): EarlierExit<T> | undefined {
  const isBetween = (time: string | null | undefined, from: number, to = Number.POSITIVE_INFINITY) => {
    const at = Date.parse(time ?? '')
    return at > from && at < to
  }
  const isAtOnce = ({ back_at }: T) => now - Date.parse(back_at ?? '') < AT_ONCE_MS
  const mayStandFor = (returned: T) => {
    const [outAt, backAt] = [returned.was_out_at, returned.back_at].map((at) => Date.parse(at ?? ''))
    // Whom a slip of the finger had put out for a moment has lost no place.
    if (!outAt || !backAt || !isInPlay(returned)) return false
    // Others may have been brought back along with him.
    const wereOthersOut = entries.some(
      (entry) =>
        entry !== returned &&
        [entry.eliminated_at, entry.was_out_at].some((time) => isBetween(time, outAt, backAt)),
    )
    if (!wereOthersOut) return false
    if (returned.id === leaving.id) return now - backAt < OWN_MS
    // Whoever went out next was put out in his place, or the matter was closed.
    const isSettled = entries.some(
      ({ eliminated_at }) => isBetween(eliminated_at, backAt) || eliminated_at === returned.was_out_at,
    )
    return isAtOnce(returned) && !isSettled
  }
  const back = entries.filter(mayStandFor)
  const returned = back.find(({ id }) => id === leaving.id) ?? back.at(-1)
  if (!returned?.was_out_at) return undefined
  const at = returned.was_out_at
  const places = getPlaces(entries, leaving, at, new Date(now).toISOString())
  const isLikely = returned.id === leaving.id && isAtOnce(returned)
  return places.place === places.placeNow ? undefined : { returned, at, ...places, isLikely }
}
