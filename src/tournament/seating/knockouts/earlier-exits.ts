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
}

const MINUTE = 60_000
/** Time to find him again in a full hall. Of others it is soon more likely that they go out just now. */
const OWN_MS = 15 * MINUTE
const OTHERS_MS = 3 * MINUTE

const placeAt = <T extends Entry>(entries: T[], { id }: T, at: string) =>
  eliminate(entries, id, at).find((entry) => entry.id === id)?.final_position ?? 0

/** As of when he may be put out instead of now; undefined where his place would be the same. */
export function findEarlierExit<T extends Entry>(
  entries: T[],
  leaving: T,
  now: number,
): EarlierExit<T> | undefined {
  const goneSince = (at: string) =>
    entries.some(({ eliminated_at }) => eliminated_at && Date.parse(eliminated_at) > Date.parse(at))
  const mayStandFor = (returned: T) => {
    const { was_out_at, back_at } = returned
    if (!was_out_at || !back_at || !isInPlay(returned)) return false
    const age = now - Date.parse(back_at)
    if (returned.id === leaving.id) return age < OWN_MS
    // Whoever went out next was put out in his place, or the matter was closed.
    const isSettled = goneSince(back_at) || entries.some((entry) => entry.eliminated_at === was_out_at)
    return age < OTHERS_MS && !isSettled
  }
  const back = entries.filter(mayStandFor)
  const returned = back.find(({ id }) => id === leaving.id) ?? back.at(-1)
  if (!returned?.was_out_at) return undefined
  const at = returned.was_out_at
  const place = placeAt(entries, leaving, at)
  const placeNow = placeAt(entries, leaving, new Date(now).toISOString())
  return place === placeNow ? undefined : { returned, at, place, placeNow }
}
