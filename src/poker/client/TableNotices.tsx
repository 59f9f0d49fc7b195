import { Eye } from 'lucide-react'
import { TIME_BANK_CONFIG } from '../table-kit/turn-timer/turn.ts'
import { BombPotBanner } from './notices/BombPotBanner.tsx'
import { ConnectionStatusPill } from './notices/ConnectionStatusPill.tsx'
import { FateNotice } from './notices/FateNotice.tsx'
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
      <div className={classes.notices}>
        {!game.isRefused && (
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
        <TournamentBreakNotice breakInfo={game.tournamentBreak} onDismiss={game.clearTournamentBreak} />
        <BombPotBanner isActive={bombPotActive !== null} multiplier={2} {...bombPotActive} />
      </div>
      {isTournament && me && (
        <TimeBankIndicator
          timeBankRemaining={me.timeBank}
          timeBankInitial={TIME_BANK_CONFIG.tournament.initial}
          timeBankPerLevel={TIME_BANK_CONFIG.tournament.perLevelBonus}
          isTimeBankActive={game.isMyTurn && game.turn?.isTimeBank === true}
        />
      )}
      {tableState && !game.result && !game.tournamentBreak && (
        <WaitingBanner state={tableState} isTournament={isTournament} />
      )}
    </>
  )
}
