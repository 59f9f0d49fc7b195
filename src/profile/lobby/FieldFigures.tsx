import type { Tournament } from '@/tournament/record/queries.ts'
import { DEFAULT_PLAYERS_PER_TABLE } from '@/tournament/seating/seats.ts'
import { useBigBlindToPlay } from '@/tournament/structures/queries.ts'
import { Figures } from '@/ui/Figures.tsx'
import { formatNumber } from '@/ui/format.ts'
import { describeField } from './field.ts'
import { useField } from './queries.ts'

/** How the field stands. */
export function FieldFigures({ tournament }: { tournament: Tournament }) {
  const { data: counts = null } = useField(tournament.id)
  const bigBlind = useBigBlindToPlay(tournament)
  const playersPerTable = tournament.players_per_table ?? DEFAULT_PLAYERS_PER_TABLE
  const { rpsPool, averageStack, tables, playing, entries } = describeField(
    tournament,
    counts,
    playersPerTable,
  )
  const stackInBlinds = bigBlind ? Math.floor(averageStack / bigBlind) : 0
  return (
    <Figures
      items={[
        ['⚡ RPS Пул', formatNumber(rpsPool)],
        [`Ср. стек · ${formatNumber(stackInBlinds)} BB`, formatNumber(averageStack)],
        ['Столов', tables],
        ['Игроков', `${playing}/${entries || tournament.max_players || 0}`],
      ]}
    />
  )
}
