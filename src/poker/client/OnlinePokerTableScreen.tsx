/*
 * Runs one online table: a single `game` object from `useGameServerTable` feeds the board,
 * controls, notices, votes and dialogs. From its state come a few flags, such as `isInHand` and
 * `hasWallet`, that decide what is offered. `drawTable` makes the version that is drawn and that
 * the table sounds follow. Which dialog is open is one value, shared by the header, the menu and
 * the dialogs. Leaving goes through `useKeptSeat`, whose `onLeave` cashes out where needed,
 * disconnects, and then tells the parent.
 */
import { type ReactNode, useEffect, useState } from 'react'
import { useInAddress } from '@/core/site/in-address.ts'
import { useLasting } from '@/ui/dialogs/left.ts'
import { OnceOpen } from '@/ui/dialogs/OnceOpen.tsx'
import { useEqualParts } from '@/ui/lists/use-equal-parts.ts'
import { useCalibrationSync } from '../table-kit/calibration/sync.ts'
import { FullscreenPokerTable } from '../table-kit/FullscreenPokerTable.tsx'
import { usePokerPreferences } from '../table-kit/preferences.ts'
import { useTableSounds } from '../table-kit/table-sounds.ts'
import { useBuyIns } from './buy-ins.ts'
import { drawTable } from './drawn-table.ts'
import { PokerErrorBoundary } from './notices/PokerErrorBoundary.tsx'
import { ComingBreakNotice } from './notices/TournamentBreakNotice.tsx'
import { Votes } from './notices/Votes.tsx'
import classes from './OnlinePokerTableScreen.module.css'
import { useTableSettings } from './panels/use-table-settings.ts'
import { useLookAgain } from './queries.ts'
import { AmbientRoomBackground } from './room/AmbientRoomBackground.tsx'
import { TableControls } from './TableControls.tsx'
import { type Opened, TableDialogs } from './TableDialogs.tsx'
import { TableHeader } from './TableHeader.tsx'
import { TableMenu } from './TableMenu.tsx'
import { TableNews } from './TableNews.tsx'
import { TableNotices } from './TableNotices.tsx'
import { type GameServerTable, useGameServerTable } from './use-game-table.ts'
import { useKeptSeat } from './use-kept-seat.ts'
import { usePostNews } from './use-post-news.ts'
import { useStraddleNews } from './use-straddle-news.ts'
import { useTurnSounds } from './use-turn-sounds.ts'
import { useUnreadWords } from './use-unread-words.ts'

interface OnlinePokerTableScreenProps {
  tableId: string
  name?: string
  /** Null for somebody who only watches, and at the practice table. */
  playerId: string | null
  playerName?: string
  /**
   * Without it the dialogs get 200, and 2000 for a missing `maxBuyIn`.
   */
  minBuyIn?: number
  maxBuyIn?: number
  /** Diamonds in the wallet, once they are known. */
  playerBalance?: number
  /**
   * No seat is offered and no vote is shown, and leaving cashes nothing out.
   */
  isSpectator?: boolean
  /** Seats and chips come from the tournament. */
  isTournament?: boolean
  maxSeats?: number
  /** What its tournament adds to the table, from the same connection. */
  tournament?: (game: GameServerTable, leave: () => void) => ReactNode
  /** Stands below the board. */
  badge?: ReactNode
  /** The hands that the player has played here; opened from the menu. */
  history?: ReactNode
  /** Offered to whoever has too few for a seat. */
  waysToDiamonds?: ReactNode
  /** The player has left the table. */
  onLeave?: () => void
}

/** One online table, over the whole window. */
export const OnlinePokerTableScreen = (props: OnlinePokerTableScreenProps) => (
  <PokerErrorBoundary>
    <TableScreen {...props} />
  </PokerErrorBoundary>
)

/**
 * Apart from the exported component because a React error boundary catches only what is thrown
 * below it: the hooks here have to run inside `PokerErrorBoundary`.
 */
function TableScreen({ tableId, playerId, maxSeats = 6, ...props }: OnlinePokerTableScreenProps) {
  const { name, isSpectator = false, isTournament = false } = props
  useCalibrationSync()
  const game = useGameServerTable({ tableId, playerId, playerName: props.playerName })
  const { tableState: state, mySeat, myPlayer: me, turn } = game
  useLookAgain(tableId, game.closedBecause)
  useStraddleNews(game)
  usePostNews(game)
  // What is shown comes from `drawn`, what is allowed from `state`. They can differ after a hand,
  // when its result is still in sight.
  const drawn = useEqualParts(drawTable(game))
  // Before the first state arrives this is true, so nobody counts as being in a hand.
  const isBetweenHands = !state || state.phase === 'waiting' || state.phase === 'showdown'
  /** A notice lies where the board will be. */
  const isHalted =
    game.tournamentBreak?.event === 'break_started' ||
    (state?.phase === 'waiting' && Boolean(state.halt || state.playersNeeded))
  // Someone who sits at the table without cards, or who has folded, isn't in the hand, and at
  // showdown nobody is.
  const isInHand = !isBetweenHands && me !== null && !me.isFolded && game.myCards.length > 0
  // A result stays in sight a little longer than the server keeps the hand.
  const ownShown = drawn.showdownPlayers?.find((one) => one.playerId === me?.playerId)
  // Decides whether chips are bought and cashed out here. It is false at the practice table, where
  // a seat is taken without a buy-in, and in tournaments.
  const hasWallet = playerId !== null && !isTournament

  const { soundEnabled, tableGlowStyle } = usePokerPreferences().preferences
  // The button in the header changes only this state, not the saved preference.
  const [isSoundOn, setIsSoundOn] = useState(soundEnabled)
  // A change of the preference wins over what the button had set. Without this, a preference
  // changed while the table is open would have no effect here.
  useEffect(() => setIsSoundOn(soundEnabled), [soundEnabled])
  const sounds = useTableSounds(drawn, isSoundOn, me?.playerId)
  useTurnSounds(sounds, game.isMyTurn, turn)

  const settings = useTableSettings(tableId, game)
  const buyIns = useBuyIns(game, { tableId, playerId }, isInHand)
  // Null while nothing is open. As there is one value, opening a dialog replaces the one before:
  // the menu gives way to what is chosen in it.
  const dialog = useInAddress('open')
  // Gives back a handler and opens nothing by itself, so it can be passed straight to a button.
  const open = (what: Opened) => () => dialog.open(what)
  const unread = useUnreadWords(game, dialog.value === 'chat')
  /** What the header and its menu lead to. */
  const tools = {
    name,
    isSoundOn,
    onSound: () => setIsSoundOn(!isSoundOn),
    onChat: settings.settings.chatEnabled ? open('chat') : undefined,
    onLook: open('look'),
    // The settings are asked for again at each opening. Nothing waits for them, so the dialog
    // opens at once.
    onSettings() {
      settings.reload()
      dialog.open('settings' satisfies Opened)
    },
  }

  // Kept beside the dialog's value, which says only that the buy-in is open and not for which
  // seat.
  const [chosenSeat, setChosenSeat] = useLasting<number | null>('seat', null)
  // Without a wallet the seat is taken at once. With one it is only remembered, and `TableDialogs`
  // gets it as `chosenSeat` along with the buy-in limits.
  function take(seat: number) {
    if (!hasWallet) return game.joinTable(seat)
    setChosenSeat(seat)
    dialog.open('buy-in' satisfies Opened)
  }
  // Where another window has the seat, this one can be left without giving up anything there.
  const hasSeat = me !== null && playerId !== null && !isSpectator && !game.isDisplaced
  // The same function serves the menu and whatever `tournament` renders, so both ways out follow
  // the same rules.
  const leave = useKeptSeat({
    // At the practice table there is nothing to lose.
    hasSeat: state && hasSeat,
    // Whoever has put in everything wins or loses without being there.
    isInHand: isInHand && !me.isAllIn && hasSeat,
    isTournament,
    isCovered: dialog.value !== null,
    // The cash-out is awaited before the connection is closed. If it fails with an error, the
    // steps after it don't run and the player stays at the table. Watchers, tournament players and
    // a displaced window skip it and just disconnect.
    async onLeave() {
      if (hasSeat && hasWallet) await buyIns.cashOut()
      game.disconnect()
      props.onLeave?.()
    },
  })

  // The hero's cards come from the running hand, and after it from the drawn result, so they don't
  // vanish while that is in sight. A seat can be taken only when connected, with a state, without
  // a seat already, and while no buy-in is underway. The badge makes room for a notice when the
  // table is halted. A balance that isn't known yet counts as infinite, so that it doesn't limit
  // the buy-in.
  return (
    <div className={classes.screen}>
      <AmbientRoomBackground glowStyleId={tableGlowStyle} />
      <TableHeader
        {...tools}
        hasNews={unread.hasNews}
        isMenuOpen={dialog.value === 'menu'}
        onMenu={open('menu')}
        stakes={isTournament ? null : state && drawn}
        isTournament={isTournament}
      />
      <main className={classes.table}>
        <FullscreenPokerTable
          tableState={drawn}
          maxSeats={maxSeats}
          heroSeat={mySeat}
          heroCards={game.myCards.length ? game.myCards : ownShown?.holeCards}
          turn={turn}
          canJoinTable={
            game.isConnected &&
            state !== null &&
            mySeat === null &&
            !isSpectator &&
            !isTournament &&
            !buyIns.underway
          }
          onSeatClick={take}
          phaseTimings={game.phaseTimings}
        >
          {!isHalted && props.badge}
        </FullscreenPokerTable>
        <TableNotices game={game} isTournament={isTournament} />
      </main>
      <div className={classes.controls}>
        <ComingBreakNotice breakInfo={game.tournamentBreak} />
        <TableControls
          game={game}
          tableId={tableId}
          playerId={playerId}
          maxSeats={maxSeats}
          isSpectator={isSpectator}
          isTournament={isTournament}
          isInHand={isInHand}
          sounds={sounds}
          settings={settings.settings}
          buying={buyIns.underway}
          onTopUp={hasWallet ? open('chips') : undefined}
          isToppedUp={buyIns.isToppedUp}
        />
      </div>
      <TableNews game={game} isSpectator={isSpectator} unread={unread} onChat={tools.onChat} />

      {me && !isSpectator && <Votes game={game} playerId={me.playerId} />}
      {props.tournament?.(game, leave)}
      <OnceOpen isOpen={dialog.value !== null} onClose={dialog.close}>
        <TableMenu
          {...tools}
          isOpen={dialog.value === 'menu'}
          onClose={dialog.close}
          onTopUp={me && hasWallet ? open('chips') : undefined}
          onHistory={props.history ? open('history') : undefined}
          onLeave={() => {
            // Closed first, since `useKeptSeat` is told that the table is covered while any dialog
            // is open.
            dialog.close()
            leave()
          }}
        />
        <TableDialogs
          opened={dialog.value}
          close={dialog.close}
          game={game}
          drawn={drawn}
          chosenSeat={chosenSeat}
          maxSeats={maxSeats}
          minBuyIn={props.minBuyIn ?? 200}
          maxBuyIn={props.maxBuyIn ?? 2000}
          playerBalance={props.playerBalance ?? Number.POSITIVE_INFINITY}
          buyIns={buyIns}
          settings={settings}
          history={props.history}
          waysToDiamonds={props.waysToDiamonds}
        />
      </OnceOpen>
    </div>
  )
}
