import { findNamesakes } from '@/player/search/use-apart.ts'
import { formatNumber, formatTime } from '@/ui/text/format.ts'
import type { Entry } from '../queries.ts'
import { describeSeat } from '../seats/seats.ts'
import { isInPlay } from './entries.ts'

type Named = Pick<Entry, 'id' | 'seat_number' | 'chips'> & { player: { name: string } | null }

const nameOf = ({ player }: Pick<Named, 'player'>) => player?.name

/** What is said about each namesake; where it is the same of several, with their numbers in the order of entering. */
function tellApart<T extends { id: string }>(namesakes: T[], aboutOf: (entry: T) => string | undefined) {
  const abouts = namesakes.map(aboutOf)
  return namesakes.flatMap(({ id }, index): [id: string, about: string][] => {
    const about = abouts[index]
    if (!about) return []
    return [
      [id, abouts.indexOf(about) === abouts.lastIndexOf(about) ? about : `${about}, №\u00A0${index + 1}`],
    ]
  })
}

/** What entries are called where one of them is chosen: of two with one name the seat tells which. */
export function nameEntries(entries: readonly Named[], playersPerTable?: number | null) {
  const names = new Map(entries.map((entry) => [entry.id, entry.player?.name ?? 'Без имени']))
  const describePlace = ({ seat_number, chips }: Named) => {
    if (seat_number) return describeSeat(seat_number, playersPerTable ?? undefined)
    return chips ? `${formatNumber(chips)} фишек` : undefined
  }
  for (const namesakes of findNamesakes(entries, nameOf))
    for (const [id, place] of tellApart(namesakes, describePlace))
      names.set(id, `${names.get(id)} (${place})`)
  // Whoever was removed meanwhile has still his own.
  return (entry: Pick<Named, 'id'> & Partial<Named>) =>
    names.get(entry.id) ?? entry.player?.name ?? 'Без имени'
}

type Listed = Pick<Entry, 'id' | 'seat_number' | 'created_at'> & Pick<Named, 'player'> & { status: string }

export const hasNoSeat = (entry: Pick<Listed, 'status' | 'seat_number'>) =>
  !isInPlay(entry) || !entry.seat_number

/** What tells those apart who have one name and no seat, by entry: what is known of them, or when they were entered. */
export const describeNamesakes = <T extends Listed>(
  entries: readonly T[],
  knownOf: (entry: T) => string | undefined,
): Map<string, string> =>
  new Map(
    findNamesakes(entries, nameOf).flatMap((namesakes) => {
      const unseated = namesakes.filter(hasNoSeat)
      if (unseated.length < 2) return []
      const isTelling = new Set(unseated.map(knownOf)).size === unseated.length
      return tellApart(namesakes, (entry) =>
        hasNoSeat(entry)
          ? (isTelling && knownOf(entry)) || `записан в ${formatTime(entry.created_at)}`
          : undefined,
      )
    }),
  )
