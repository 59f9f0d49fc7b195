/*
 * Shows the pool, the average stack, the tables and the players of a tournament, or just the pool
 * and the number of entries once it is over. useField reads the counts and describeField makes the
 * figures of them.
 */
import type { Tournament } from '@/tournament/record/queries.ts'
import { isOver } from '@/tournament/record/statuses.ts'
import { DEFAULT_PLAYERS_PER_TABLE, getStackInBigBlinds } from '@/tournament/seating/seats/seats.ts'
import { useBigBlindToPlay } from '@/tournament/structures/queries.ts'
import { Figures } from '@/ui/figures/Figures.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { describeField } from './field.ts'
import { useField } from './queries.ts'

/** How the field stands. */
export function FieldFigures({ tournament }: { tournament: Tournament }) {
  // Undefined until read, null when nobody has entered. The first shows dashes, the second zeros.
  const { data: counts } = useField(tournament.id)
  const bigBlind = useBigBlindToPlay(tournament)
  const playersPerTable = tournament.players_per_table ?? DEFAULT_PLAYERS_PER_TABLE
  const { rpsPool, averageStack, tables, playing, entries } = describeField(
    tournament,
    counts ?? null,
    playersPerTable,
  )
  // Without a big blind this is 0, and a 0 drops the BB part from the label.
  const stackInBlinds = bigBlind ? getStackInBigBlinds(averageStack, bigBlind) : 0
  // Until the field is read, a zero would be wrong.
  const known = (figure: string) => (counts === undefined ? '—' : figure)
  const pool: [string, string] = ['⚡ RPS Пул', known(formatNumber(rpsPool))]
  // Nobody has a stack or a table any more.
  if (isOver(tournament.status)) return <Figures items={[pool, ['Игроков', known(String(entries))]]} />
  // While there are no entries, max_players stands after the slash, as in "0/90".
  return (
    <Figures
      items={[
        pool,
        [
          stackInBlinds ? `Ср. стек · ${formatNumber(stackInBlinds)} BB` : 'Ср. стек',
          known(formatNumber(averageStack)),
        ],
        ['Столов', known(String(tables))],
        ['Игроков', known(`${playing}/${entries || tournament.max_players || 0}`)],
      ]}
    />
  )
}
