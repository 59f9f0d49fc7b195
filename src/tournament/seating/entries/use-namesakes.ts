import { describeApart, useKnownPlayers } from '@/player/search/recognition.ts'
import type { Entry } from '../queries.ts'
import { describeNamesakes, findNamesakes, hasNoSeat } from './entry-names.ts'

/** What tells those apart who have one name and no seat, by entry. */
export function useNamesakes(clubId: string | null, entries: Entry[]): Map<string, string> {
  const people = findNamesakes(entries.filter(hasNoSeat)).map(([first]) => ({ name: first?.player?.name }))
  const known = useKnownPlayers(clubId, people).data?.flat()
  return describeNamesakes(entries, ({ player_id }) => {
    const player = known?.find((one) => one.id === player_id)
    return player && describeApart({ ...player, note: undefined })
  })
}
