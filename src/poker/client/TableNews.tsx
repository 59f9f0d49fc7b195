/*
 * Gathers the passing news of the table in two places: above, the onlooker's mark and the bomb
 * pot; in the other, the connection, the notice and unread words. All of it is read from the game
 * and the props, and what is dismissed or pressed goes back to the game or to onChat.
 */
import { Eye } from 'lucide-react'
import { BombPotBanner } from './notices/BombPotBanner.tsx'
import { ConnectionStatusPill } from './notices/ConnectionStatusPill.tsx'
import { FateNotice } from './notices/FateNotice.tsx'
import { SaidWords } from './notices/SaidWords.tsx'
import classes from './OnlinePokerTableScreen.module.css'
import type { GameServerTable } from './use-game-table.ts'
import type { UnreadWords } from './use-unread-words.ts'

interface TableNewsProps {
  game: GameServerTable
  isSpectator: boolean
  unread: UnreadWords
  /** Opens the chat, where there is one. */
  onChat?: () => void
}

/** What comes up while people play: it stands where no seat, card or button is. */
export function TableNews({ game, isSpectator, unread, onChat }: TableNewsProps) {
  // Connected wins over connecting, and neither means disconnected. The bomb pot is spread after
  // the default multiplier of 2, so a multiplier of its own replaces that; spreading null adds
  // nothing.
  const { isConnected, isConnecting, bombPotActive } = game
  return (
    <>
      <div className={classes.above}>
        {isSpectator && (
          <span>
            <Eye size={14} aria-hidden /> Режим наблюдателя
          </span>
        )}
        <BombPotBanner isActive={bombPotActive !== null} multiplier={2} {...bombPotActive} />
      </div>
      <div className={classes.news}>
        {!game.isRefused && !game.isElsewhere && (
          <ConnectionStatusPill
            status={isConnected ? 'connected' : isConnecting ? 'connecting' : 'disconnected'}
            lastError={game.closedBecause}
            onReconnectNow={game.connect}
          />
        )}
        <FateNotice text={game.notice} onRead={game.clearNotice} />
        {onChat && <SaidWords {...unread} onOpen={onChat} />}
      </div>
    </>
  )
}
