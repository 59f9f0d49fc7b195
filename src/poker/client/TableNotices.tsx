import { Eye } from 'lucide-react'
import { BombPotBanner } from './notices/BombPotBanner.tsx'
import { ConnectionStatusPill } from './notices/ConnectionStatusPill.tsx'
import { FateNotice } from './notices/FateNotice.tsx'
import { SpokenMoves } from './notices/SpokenMoves.tsx'
import { TimeBankIndicator } from './notices/TimeBankIndicator.tsx'
import { TournamentBreakNotice } from './notices/TournamentBreakNotice.tsx'
import { WaitingBanner } from './notices/WaitingBanner.tsx'
import classes from './OnlinePokerTableScreen.module.css'
import type { GameServerTable } from './use-game-table.ts'

interface TableNoticesProps {
  game: GameServerTable
  isSpectator: boolean
  isTournament: boolean
}

/** What the server announces, and what it asks. */
export function TableNotices({ game, isSpectator, isTournament }: TableNoticesProps) {
  const { tableState, myPlayer: me, isConnected, isConnecting, bombPotActive } = game
  return (
    <>
      <SpokenMoves game={game} />
      <div className={classes.notices}>
        {!game.isRefused && !game.isElsewhere && (
          <ConnectionStatusPill
            status={isConnected ? 'connected' : isConnecting ? 'connecting' : 'disconnected'}
            lastError={game.closedBecause}
            onReconnectNow={game.connect}
          />
        )}
        <FateNotice text={game.notice} onRead={game.clearNotice} />
        {isSpectator && (
          <span className={classes.watching}>
            <Eye size={16} aria-hidden /> Режим наблюдателя
          </span>
        )}
        <BombPotBanner isActive={bombPotActive !== null} multiplier={2} {...bombPotActive} />
      </div>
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
