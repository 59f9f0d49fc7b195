import { PlaceBadge } from '@/ui/PlaceBadge.tsx'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import { EmptyState } from '@/ui/States.tsx'
import { findPrizes, formatPrize } from './prizes.ts'
import type { OnlineTournament } from './queries.ts'

interface TournamentPayoutsProps {
  tournament: OnlineTournament
  /** Who has come in at a place. */
  winnerOf?: (place: number) => string | undefined
}

/** What each place of an online tournament brings. */
export const TournamentPayouts = ({ tournament, winnerOf }: TournamentPayoutsProps) =>
  tournament.payouts.length ? (
    <RowList rows={findPrizes(tournament)}>
      {({ position, percentage, amount, tickets }) => (
        <Row
          key={position}
          leading={<PlaceBadge place={position} />}
          title={`Место ${position}`}
          caption={[percentage > 0 && `${percentage}%`, winnerOf?.(position)].filter(Boolean).join(' · ')}
          figure={formatPrize({ amount, tickets })}
        />
      )}
    </RowList>
  ) : (
    <EmptyState title="Выплаты будут определены после начала турнира" />
  )
