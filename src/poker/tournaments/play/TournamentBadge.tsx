/*
 * Feeds the tournament's level, blinds, clock and player counts to the info line on the table. The
 * outer component waits until the tournament is loaded and in play. The inner one is separate so
 * that its entries query and level clock run only then.
 */
import { TableTournamentInfo } from '../../table-kit/centre/TableTournamentInfo.tsx'
import { isInPlay } from '../online-entry.ts'
import { type OnlineTournament, useOnlineEntries, useOnlineTournament } from '../queries.ts'
import { useLevelTime } from './use-level-time.ts'

/** The tournament's line on its tables. */
export function TournamentBadge({ tournamentId }: { tournamentId: string }) {
  const { data: tournament } = useOnlineTournament(tournamentId)
  return tournament && isInPlay(tournament.status) && <Badge tournament={tournament} />
}

function Badge({ tournament }: { tournament: OnlineTournament }) {
  // Until the entries arrive the counts read 0 of 0. Later the total includes those already out,
  // while the remaining count takes only the status 'playing'.
  const { data: entries = [] } = useOnlineEntries(tournament.id)
  return (
    <TableTournamentInfo
      currentLevel={tournament.current_level ?? 1}
      smallBlind={tournament.small_blind ?? 0}
      bigBlind={tournament.big_blind ?? 0}
      ante={tournament.ante ?? 0}
      timeToNextLevel={useLevelTime(tournament) ?? 0}
      remainingPlayers={entries.filter(({ status }) => status === 'playing').length}
      totalPlayers={entries.length}
    />
  )
}
