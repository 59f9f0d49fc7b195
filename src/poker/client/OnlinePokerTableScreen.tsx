import { Button, Loader } from '@mantine/core'
import { type ReactNode, useEffect, useState } from 'react'
import { Link } from 'react-router'
import { signInAddress } from '@/core/sign-in/next-page.ts'
import { useInAddress } from '@/core/site/in-address.ts'
import { OnceOpen } from '@/ui/dialogs/OnceOpen.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { useEqualParts } from '@/ui/lists/use-equal-parts.ts'
import { formatNumber } from '@/ui/text/format.ts'
import { OPENED_ELSEWHERE } from '../protocol.ts'
import { useCalibrationSync } from '../table-kit/calibration/sync.ts'
import { FullscreenPokerTable } from '../table-kit/FullscreenPokerTable.tsx'
import { usePokerPreferences } from '../table-kit/preferences.ts'
import { useTableSounds } from '../table-kit/table-sounds.ts'
import { useBuyIns } from './buy-ins.ts'
import { drawTable } from './drawn-table.ts'
import { Message } from './notices/Message.tsx'
import { PokerErrorBoundary } from './notices/PokerErrorBoundary.tsx'
import { SaidBubble } from './notices/SaidBubble.tsx'
import { SitOutNotice } from './notices/SitOutNotice.tsx'
import { ComingBreakNotice } from './notices/TournamentBreakNotice.tsx'
import { Votes } from './notices/Votes.tsx'
import classes from './OnlinePokerTableScreen.module.css'
import { OwnActions } from './OwnActions.tsx'
import { useTableSettings } from './panels/use-table-settings.ts'
import { useLookAgain } from './queries.ts'
import { AmbientRoomBackground } from './room/AmbientRoomBackground.tsx'
import { SeatRotationControl } from './seating/SeatRotationControl.tsx'
import { type Opened, TableDialogs } from './TableDialogs.tsx'
import { TableHeader } from './TableHeader.tsx'
import { TableMenu } from './TableMenu.tsx'
import { TableNotices } from './TableNotices.tsx'
import { type GameServerTable, useGameServerTable } from './use-game-table.ts'
import { useKeptSeat } from './use-kept-seat.ts'
import { useTurnSounds } from './use-turn-sounds.ts'

interface OnlinePokerTableScreenProps {
  tableId: string
  name?: string
  /** Null for somebody who only watches, and at the practice table. */
  playerId: string | null
  playerName?: string
  minBuyIn?: number
  maxBuyIn?: number
  /** Diamonds in the wallet. */
  playerBalance?: number
  isSpectator?: boolean
  /** Seats and chips come from the tournament. */
  isTournament?: boolean
  maxSeats?: number
  /** What its tournament adds to the table, from the same connection. */
  tournament?: (game: GameServerTable, leave: () => void) => ReactNode
  /** The hands that the player has played here; opened from the menu. */
  history?: ReactNode
  /** The player has left the table. */
  onLeave?: () => void
}

/** One online table, over the whole window. */
export const OnlinePokerTableScreen = (props: OnlinePokerTableScreenProps) => (
  <PokerErrorBoundary>
    <TableScreen {...props} />
  </PokerErrorBoundary>
)

function TableScreen({ tableId, playerId, maxSeats = 6, ...props }: OnlinePokerTableScreenProps) {
  const {
    name,
    minBuyIn = 200,
    maxBuyIn = 2000,
    playerBalance = 0,
    isSpectator = false,
    isTournament = false,
  } = props
  useCalibrationSync()
  const game = useGameServerTable({ tableId, playerId, playerName: props.playerName })
  const { tableState: state, mySeat, myPlayer: me, isConnected, isMyTurn, turn, straddlePosted } = game
  useLookAgain(tableId, game.closedBecause)
  const drawn = useEqualParts(drawTable(game))
  const isBetweenHands = !state || state.phase === 'waiting' || state.phase === 'showdown'
  const isInHand = !isBetweenHands && me !== null && !me.isFolded && game.myCards.length > 0
  // A result stays in sight a little longer than the server keeps the hand.
  const ownShown = drawn.showdownPlayers?.find((one) => one.playerId === me?.playerId)
  const hasWallet = playerId !== null && !isTournament
  const refusal = game.isRefused ? game.closedBecause : game.error

  const { preferences, updatePreference } = usePokerPreferences()
  const { soundEnabled, tableGlowStyle, preferredSeatRotation } = preferences
  const [isSoundOn, setIsSoundOn] = useState(soundEnabled)
  useEffect(() => setIsSoundOn(soundEnabled), [soundEnabled])
  const sounds = useTableSounds(drawn, isSoundOn, me?.playerId)
  useTurnSounds(sounds, isMyTurn, turn)

  const settings = useTableSettings(tableId, game)
  const buyIns = useBuyIns(game, { tableId, playerId })
  const dialog = useInAddress('open')
  const open = (what: Opened) => () => dialog.open(what)
  const openSettings = () => {
    settings.reload()
    dialog.open('settings' satisfies Opened)
  }

  const [chosenSeat, setChosenSeat] = useState<number | null>(null)
  function take(seat: number) {
    if (!hasWallet) return game.joinTable(seat)
    setChosenSeat(seat)
    dialog.open('buy-in' satisfies Opened)
  }
  const leave = useKeptSeat({
    // At the practice table there is nothing to lose.
    hasSeat: state && me !== null && playerId !== null && !isSpectator,
    isInHand: isInHand && playerId !== null,
    isTournament,
    isCovered: dialog.value !== null,
    async onLeave() {
      if (me && hasWallet) await buyIns.cashOut()
      game.disconnect()
      props.onLeave?.()
    },
  })

  useEffect(() => {
    if (!straddlePosted) return
    const { playerName, amount, isMississippi } = straddlePosted
    toast.info(
      `⚡ ${playerName} делает ${isMississippi ? 'Mississippi ' : ''}Straddle: ${formatNumber(amount)}`,
    )
  }, [straddlePosted])

  const said = game.chatMessages.at(-1)
  const [heard, setHeard] = useState(0)
  if (said && said.id > heard && (dialog.value === 'chat' || said.playerId === me?.playerId))
    setHeard(said.id)
  const onChat = settings.settings.chatEnabled ? open('chat') : undefined
  const hasNews = said !== undefined && said.id > heard

  const sound = { isSoundOn, onSound: () => setIsSoundOn(!isSoundOn) }
  return (
    <div className={classes.screen}>
      <AmbientRoomBackground glowStyleId={tableGlowStyle} />
      <TableHeader
        {...sound}
        name={name}
        onChat={onChat}
        hasNews={hasNews}
        isMenuOpen={dialog.value === 'menu'}
        onMenu={open('menu')}
        onLook={open('look')}
        onSettings={openSettings}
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
          canJoinTable={isConnected && state !== null && mySeat === null && !isSpectator && !isTournament}
          onSeatClick={take}
          phaseTimings={game.phaseTimings}
        />
        <TableNotices game={game} isSpectator={isSpectator} isTournament={isTournament} />
        {hasNews && onChat && <SaidBubble said={said} onOpen={onChat} />}
      </main>
      <div className={classes.controls}>
        <ComingBreakNotice breakInfo={game.tournamentBreak} />
        {buyIns.underway ? (
          <Message text={buyIns.underway}>
            <Loader size="sm" color="gray" mx="auto" />
          </Message>
        ) : state && me && !isSpectator && !game.isRefused ? (
          <>
            <SitOutNotice
              isTournament={isTournament}
              isSittingOut={me.status === 'sitting_out'}
              onReturn={game.sitIn}
            />
            {!(me.status === 'sitting_out') && (
              <OwnActions
                game={game}
                state={state}
                me={me}
                isInHand={isInHand}
                sounds={sounds}
                settings={settings.settings}
                onTopUp={hasWallet ? open('chips') : undefined}
                isToppedUp={buyIns.isToppedUp}
              />
            )}
          </>
        ) : (
          <div className={classes.onlooker}>
            {refusal && <p role="alert">{refusal}</p>}
            {isSpectator && playerId === null && (
              <Button component={Link} to={signInAddress(`/table/${tableId}`)}>
                Войти, чтобы играть
              </Button>
            )}
            {game.isElsewhere && (
              <Message text={OPENED_ELSEWHERE}>
                <Button size="lg" onClick={game.connect}>
                  Играть здесь
                </Button>
              </Message>
            )}
            {state && (
              <SeatRotationControl
                currentRotation={preferredSeatRotation}
                maxSeats={maxSeats}
                onChange={(rotation) => updatePreference('preferredSeatRotation', rotation)}
              />
            )}
          </div>
        )}
      </div>

      {me && !isSpectator && <Votes game={game} playerId={me.playerId} />}
      {props.tournament?.(game, leave)}
      <OnceOpen isOpen={dialog.value !== null}>
        <TableMenu
          {...sound}
          name={name}
          onChat={onChat}
          isOpen={dialog.value === 'menu'}
          onClose={dialog.close}
          onTopUp={me && hasWallet && !isInHand ? open('chips') : undefined}
          onLook={open('look')}
          onSettings={openSettings}
          onHistory={props.history ? open('history') : undefined}
          onLeave={() => {
            dialog.close()
            leave()
          }}
        />
        <TableDialogs
          opened={dialog.value}
          close={dialog.close}
          game={game}
          drawn={drawn}
          isInHand={isInHand}
          chosenSeat={chosenSeat}
          maxSeats={maxSeats}
          minBuyIn={minBuyIn}
          maxBuyIn={maxBuyIn}
          playerBalance={playerBalance}
          buyIns={buyIns}
          settings={settings}
          history={props.history}
        />
      </OnceOpen>
    </div>
  )
}
