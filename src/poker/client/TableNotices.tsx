/*
 * Shows what the table has to say, in an order of precedence: a result hides the break and the
 * waiting banner, and a break hides the waiting banner. The time bank stands apart from these, and
 * is for seated tournament players only.
 */
import { SpokenMoves } from './notices/SpokenMoves.tsx'
import { TimeBankIndicator } from './notices/TimeBankIndicator.tsx'
import { TournamentBreakNotice } from './notices/TournamentBreakNotice.tsx'
import { WaitingBanner } from './notices/WaitingBanner.tsx'
import type { GameServerTable } from './use-game-table.ts'

interface TableNoticesProps {
  game: GameServerTable
  isTournament: boolean
}

/** What the server tells of the table, upon it. */
export function TableNotices({ game, isTournament }: TableNoticesProps) {
  // The time bank counts as active only on one's own turn and when the turn says so with true;
  // with no turn the comparison is simply false.
  const { tableState, myPlayer: me } = game
  return (
    <>
      <SpokenMoves game={game} />
      {isTournament && tableState && me && (
        <TimeBankIndicator
          timeBankRemaining={me.timeBank}
          timeBankInitial={tableState.timeBankInitial}
          isTimeBankActive={game.isMyTurn && game.turn?.isTimeBank === true}
        />
      )}
      {!game.result && (
        <TournamentBreakNotice breakInfo={game.tournamentBreak} onDismiss={game.clearTournamentBreak} />
      )}
      {tableState && !game.result && !game.tournamentBreak && (
        <WaitingBanner state={tableState} isTournament={isTournament} />
      )}
    </>
  )
}
