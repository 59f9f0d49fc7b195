/*
 * Lays over the table whichever panel the word in `opened` names, and carries its answer on:
 * purchases to buyIns, rules to settings.save. No state is held here, and all of them shut through
 * the same close. Whether the visitor already has a seat decides between the two chip dialogs: the
 * first buy-in opens only without a player, the top-up is drawn only with one. While anything is
 * open on his own turn, TurnCall offers the way back.
 */
import { History } from 'lucide-react'
import type { ReactNode } from 'react'
import { useAuth } from '@/core/session/session.tsx'
import type { TableState as DrawnTable } from '../table-kit/table-state.ts'
import type { useBuyIns } from './buy-ins.ts'
import { TurnCall } from './notices/TurnCall.tsx'
import { ChatPanel } from './panels/ChatPanel.tsx'
import { HostTableSettingsPanel } from './panels/HostTableSettingsPanel.tsx'
import panel from './panels/SidePanel.module.css'
import { SidePanel } from './panels/SidePanel.tsx'
import { TablePersonalizationPanel } from './panels/TablePersonalizationPanel.tsx'
import type { useTableSettings } from './panels/use-table-settings.ts'
import { AddChipsDialog } from './seating/AddChipsDialog.tsx'
import { SeatBuyInDialog } from './seating/SeatBuyInDialog.tsx'
import type { GameServerTable } from './use-game-table.ts'

/** What may lie over the table, by its name in the address. */
export type Opened = 'menu' | 'buy-in' | 'chips' | 'settings' | 'look' | 'history' | 'chat'

interface TableDialogsProps {
  /**
   * A plain string, not Opened: a word that names no panel opens none, yet TurnCall still appears
   * for it on one's own turn.
   */
  opened: string | null
  close: () => void
  game: GameServerTable
  drawn: DrawnTable
  /**
   * The seat that the buy-in starts from; the one that is bought is whichever seat the dialog
   * hands to onConfirm.
   */
  chosenSeat: number | null
  maxSeats: number
  minBuyIn: number
  maxBuyIn: number
  playerBalance: number
  buyIns: ReturnType<typeof useBuyIns>
  settings: ReturnType<typeof useTableSettings>
  history: ReactNode
  waysToDiamonds: ReactNode
}

/** Chips, looks and rules, each over the table while it goes on. */
export function TableDialogs(props: TableDialogsProps) {
  const { opened, close, game, drawn, buyIns, settings, maxSeats, maxBuyIn } = props
  // Being an admin in the session is what makes a host in the settings panel; nothing about this
  // table enters into it.
  const { isAdmin } = useAuth()
  const { myPlayer: me, isMyTurn, turn } = game
  // Shared by both chip dialogs. The minimum is left out, as only the first buy-in is given one.
  const limits = { maxBuyIn, playerBalance: props.playerBalance, bigBlind: drawn.bigBlind }
  return (
    <>
      {opened && isMyTurn && turn && <TurnCall turn={turn} onReturn={close} />}
      <SeatBuyInDialog
        {...limits}
        isOpen={opened === 'buy-in' && !me}
        onClose={close}
        onConfirm={(seat, amount) => {
          // Closes first and buys afterwards, so the dialog waits neither for the purchase nor for
          // its success. What becomes of it has to be told elsewhere.
          close()
          buyIns.buyIn(seat, amount)
        }}
        selectedSeat={props.chosenSeat}
        occupiedSeats={drawn.players.map(({ seatNumber }) => seatNumber)}
        positions={[drawn.dealerSeat, drawn.smallBlindSeat, drawn.bigBlindSeat]}
        maxSeats={maxSeats}
        minBuyIn={props.minBuyIn}
        ways={props.waysToDiamonds}
      />
      {me && (
        <AddChipsDialog
          {...limits}
          isOpen={opened === 'chips'}
          onClose={close}
          onConfirm={(_, amount) => {
            // The seat in the first argument is passed over: chips are added where the player
            // already sits, so topUp needs the amount alone.
            close()
            buyIns.topUp(amount)
          }}
          currentSeat={me.seatNumber}
          currentStack={me.stack}
        />
      )}
      <HostTableSettingsPanel
        isOpen={opened === 'settings'}
        onClose={close}
        settings={settings.settings}
        onSave={settings.save}
        isHost={isAdmin}
        isTournament={settings.isTournament}
      />
      <TablePersonalizationPanel isOpen={opened === 'look'} onClose={close} maxSeats={maxSeats} />
      <ChatPanel isOpen={opened === 'chat'} onClose={close} game={game} />
      <SidePanel
        isOpen={opened === 'history'}
        onClose={close}
        title="История рук"
        icon={<History size={20} aria-hidden />}
      >
        <div className={panel.page}>{props.history}</div>
      </SidePanel>
    </>
  )
}
