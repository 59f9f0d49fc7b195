import { groupBy } from '@/core/group-by.ts'
import { describeApart, useKnownPlayers } from '@/player/search/recognition.ts'
import { plainText } from '@/ui/lists/search.ts'
import { formatTime } from '@/ui/text/format.ts'
import type { Registration } from '../queries.ts'
import { isInPlay } from './entries.ts'

/** What tells those apart who have one name and no seat, by entry. */
export function useNamesakes(clubId: string | null, entries: Registration[]): Map<string, string> {
  const seatless = entries.filter((entry) => !isInPlay(entry) || !entry.seat_number)
  const namesakes = [...groupBy(seatless, ({ player }) => plainText(player?.name ?? '')).values()].filter(
    ({ length }) => length > 1,
  )
  const people = namesakes.map(([first]) => ({ name: first?.player?.name }))
  const known = useKnownPlayers(clubId, people).data?.flat()
  const aboutOf = ({ player_id }: Registration) => {
    const player = known?.find((one) => one.id === player_id)
    return player && describeApart({ ...player, note: undefined })
  }
  return new Map(
    namesakes.flatMap((alike) => {
      const abouts = alike.map(aboutOf)
      const isTelling = new Set(abouts).size === alike.length
      return alike.map(({ id, created_at }, index): [string, string] => [
        id,
        (isTelling && abouts[index]) || `записан в ${formatTime(created_at)}`,
      ])
    }),
  )
}
