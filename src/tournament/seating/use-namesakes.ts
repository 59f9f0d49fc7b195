/*
 * Groups the waiting entries by their player's name as plain text, keeps groups of two or more,
 * and maps those entries' ids to a distinguishing text. What is known of the player wins; failing
 * that, the registration time is used.
 */
import { groupBy } from '@/core/group-by.ts'
import { describeApart, useKnownPlayers } from '@/player/search/recognition.ts'
import { formatTime } from '@/ui/format.ts'
import { plainText } from '@/ui/search.ts'
import type { Registration } from './queries.ts'

/** What tells those apart who have one name and no seat yet, by entry. */
export function useNamesakes(clubId: string | null, waiting: Registration[]): Map<string, string> {
  const namesakes = [...groupBy(waiting, ({ player }) => plainText(player?.name ?? '')).values()].filter(
    ({ length }) => length > 1,
  )
  // The first entry stands for its whole group, since the lookup goes by name.
  const people = namesakes.map(([first]) => ({ name: first?.player?.name }))
  const known = useKnownPlayers(clubId, people).data?.flat()
  return new Map(
    namesakes.flat().map(({ id, player_id, created_at }) => {
      const player = known?.find((one) => one.id === player_id)
      const about = player && describeApart({ ...player, note: undefined })
      return [id, about || `записан в ${formatTime(created_at)}`]
    }),
  )
}
