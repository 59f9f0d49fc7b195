import { formatNumber } from '@/ui/format.ts'
import { PlaceBadge } from '@/ui/PlaceBadge.tsx'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import { EmptyState } from '@/ui/States.tsx'
import type { OnlineTournament } from './queries.ts'

type Tournament = Pick<OnlineTournament, 'payouts' | 'prize_pool' | 'guaranteed_prize_pool'>

/** What each place brings; until the end, of the pool as it is now. */
export function TournamentPayouts({ tournament }: { tournament: Tournament }) {
  const { payouts, prize_pool, guaranteed_prize_pool } = tournament
  const pool = Math.max(prize_pool, guaranteed_prize_pool)
  if (!payouts.length) return <EmptyState title="Выплаты будут определены после начала турнира" />
  return (
    <RowList rows={payouts}>
      {({ position, percentage, amount }) => (
        <Row
          key={position}
          leading={<PlaceBadge place={position} />}
          title={`Место ${position}`}
          caption={`${percentage}%`}
          figure={`${formatNumber(amount ?? Math.floor((pool * percentage) / 100))} 💎`}
        />
      )}
    </RowList>
  )
}
