import type { OnlineEntry } from '../queries.ts'

/** What a knockout pays at once. */
export const paidFor = (bounty: number, format: string) =>
  format === 'pko' ? bounty - Math.floor(bounty / 2) : bounty

type Fate = Pick<OnlineEntry, 'player_id' | 'status' | 'table_id' | 'eliminated_by'>

/** Who was knocked out at a table between two readings; of several, this player himself, or whom he has knocked out. */
export function findKnockout<Entry extends Fate>(
  before: readonly Fate[],
  after: readonly Entry[],
  tableId: string,
  playerId: string | null,
): Entry | undefined {
  const sat = new Set(before.flatMap((entry) => (entry.table_id === tableId ? entry.player_id : [])))
  const out = after.filter(
    ({ status, eliminated_by, player_id }) =>
      status === 'eliminated' && eliminated_by !== null && sat.has(player_id),
  )
  return (
    out.find(({ player_id }) => player_id === playerId) ??
    out.find(({ eliminated_by }) => eliminated_by === playerId) ??
    out.at(-1)
  )
}
