import { useEffect, useState } from 'react'
import { useAuth } from '@/core/session/session.tsx'
import { useInAddress } from '@/core/site/in-address.ts'
import { confirm } from '@/ui/confirm.tsx'
import { formatNumber } from '@/ui/format.ts'
import { toast } from '@/ui/toast.ts'
import { useEqualParts } from '@/ui/use-equal-parts.ts'
import { useCalibrationSync } from '../table-kit/calibration/sync.ts'
import { FullscreenPokerTable } from '../table-kit/FullscreenPokerTable.tsx'
import { usePokerPreferences } from '../table-kit/preferences.ts'
import { useTableSounds } from '../table-kit/table-sounds.ts'
import { TIME_BANK_CONFIG } from '../table-kit/turn-timer/turn.ts'
import { useBuyIns } from './buy-ins.ts'
import { drawTable } from './drawn-table.ts'
import { BombPotBanner } from './notices/BombPotBanner.tsx'
import { ConnectionStatusPill } from './notices/ConnectionStatusPill.tsx'
import { PokerErrorBoundary } from './notices/PokerErrorBoundary.tsx'
import { SitOutNotice } from './notices/SitOutNotice.tsx'
import { TimeBankIndicator } from './notices/TimeBankIndicator.tsx'
import { TournamentBreakNotice } from './notices/TournamentBreakNotice.tsx'
import { TurnCall } from './notices/TurnCall.tsx'
import { BombPotVote, RunItTwiceVote } from './notices/VoteDialog.tsx'
import { WaitingBanner } from './notices/WaitingBanner.tsx'
import classes from './OnlinePokerTableScreen.module.css'
import { OwnActions } from './OwnActions.tsx'
import { HostTableSettingsPanel } from './panels/HostTableSettingsPanel.tsx'
import { TablePersonalizationPanel } from './panels/TablePersonalizationPanel.tsx'
import { useTableSettings } from './panels/use-table-settings.ts'
import { AmbientRoomBackground } from './room/AmbientRoomBackground.tsx'
import { AddChipsDialog } from './seating/AddChipsDialog.tsx'
import { SeatBuyInDialog } from './seating/SeatBuyInDialog.tsx'
import { SeatRotationControl } from './seating/SeatRotationControl.tsx'
import { TableHeader } from './TableHeader.tsx'
import { TableMenu } from './TableMenu.tsx'
import { useGameServerTable } from './use-game-table.ts'
import { useTurnSounds } from './use-turn-sounds.ts'

export interface OnlinePokerTableScreenProps {
  tableId: string
  /** Null for somebody who only watches, and at the practice table. */
  playerId: string | null
  minBuyIn?: number
  maxBuyIn?: number
  /** Diamonds in the wallet. */
  playerBalance?: number
  isSpectator?: boolean
  /** Seats and chips come from the tournament. */
  isTournament?: boolean
  maxSeats?: number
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
    minBuyIn = 200,
    maxBuyIn = 2000,
    playerBalance = 0,
    isSpectator = false,
    isTournament = false,
    onLeave,
  } = props
  useCalibrationSync()
  const { isAdmin } = useAuth()
  const game = useGameServerTable({ tableId, playerId })
  const { tableState: state, myPlayer: me, isConnected, isConnecting, isMyTurn, turn } = game
  const drawn = useEqualParts(drawTable(game))
  const isBetween = !state || state.phase === 'waiting' || state.phase === 'showdown'

  const { preferences, updatePreference } = usePokerPreferences()
  const { soundEnabled, tableGlowStyle, preferredSeatRotation } = preferences
  const [isSoundOn, setIsSoundOn] = useState(soundEnabled)
  useEffect(() => setIsSoundOn(soundEnabled), [soundEnabled])
  const sounds = useTableSounds(drawn, isSoundOn, me?.playerId)
  useTurnSounds(sounds, isMyTurn, turn)

  const { settings, reload, save } = useTableSettings(tableId, game)
  const { buyIn, topUp, cashOut } = useBuyIns(game, { tableId, playerId })
  const { value: opened, open, close } = useInAddress('open')
  const [chosenSeat, setChosenSeat] = useState<number | null>(null)
  const isPractice = playerId === null && !isSpectator

  function take(seat: number) {
    if (isPractice) return game.joinTable(seat)
    setChosenSeat(seat)
    open('seat')
  }
  const openSettings = () => {
    reload()
    open('settings')
  }

  const { straddlePosted } = game
  useEffect(() => {
    if (!straddlePosted) return
    const { playerName, amount, isMississippi } = straddlePosted
    toast.info(
      `⚡ ${playerName} делает ${isMississippi ? 'Mississippi ' : ''}Straddle: ${formatNumber(amount)}`,
    )
  }, [straddlePosted])

  const [isLeaving, setIsLeaving] = useState(false)
  async function leave() {
    if (me && !isPractice && !isTournament) await cashOut()
    game.disconnect()
    onLeave?.()
  }
  // The menu has an entry of its own in the browser's history, which has to go first.
  // biome-ignore lint/correctness/useExhaustiveDependencies: once
  useEffect(() => {
    if (isLeaving && !opened) leave()
  }, [isLeaving, opened])
  async function askToLeave() {
    const isPlaying = me && !me.isFolded && !me.isSittingOut && !isBetween
    const mayLeave =
      !isPlaying ||
      (await confirm({
        title: 'Покинуть стол?',
        text: 'Раздача ещё идёт: ваши карты будут сброшены, ставки останутся в банке.',
        action: 'Покинуть стол',
        danger: true,
      }))
    if (!mayLeave) return
    setIsLeaving(true)
    close()
  }

  return (
    <div className={classes.screen}>
      <AmbientRoomBackground glowStyleId={tableGlowStyle} />
      <TableHeader
        isMenuOpen={opened === 'menu'}
        onMenu={() => (opened === 'menu' ? close() : open('menu'))}
        isSoundOn={isSoundOn}
        onSound={() => setIsSoundOn(!isSoundOn)}
        onLook={() => open('look')}
        onSettings={openSettings}
        stakes={state && drawn}
      />
      <main className={classes.table}>
        <FullscreenPokerTable
          tableState={drawn}
          maxSeats={maxSeats}
          heroSeat={game.mySeat}
          heroCards={game.myCards}
          turn={turn}
          canJoinTable={
            isConnected && state !== null && !isSpectator && !isTournament && game.mySeat === null
          }
          onSeatClick={take}
          phaseTimings={game.phaseTimings}
        />
        <div className={classes.notices}>
          <ConnectionStatusPill
            status={isConnected ? 'connected' : isConnecting ? 'connecting' : 'disconnected'}
            lastError={game.closedBecause}
            onReconnectNow={game.connect}
          />
          <TournamentBreakNotice breakInfo={game.tournamentBreak} onDismiss={game.clearTournamentBreak} />
          {isTournament && me && (
            <TimeBankIndicator
              timeBankRemaining={me.timeBankRemaining}
              timeBankInitial={TIME_BANK_CONFIG.tournament.initial}
              timeBankPerLevel={TIME_BANK_CONFIG.tournament.perLevelBonus}
              isTimeBankActive={isMyTurn && turn?.isTimeBank === true}
            />
          )}
          <BombPotBanner isActive={game.bombPotActive !== null} multiplier={2} {...game.bombPotActive} />
        </div>
        {state && <WaitingBanner {...state} />}
      </main>
      <div className={classes.controls}>
        {state && me && !isSpectator ? (
          <>
            <SitOutNotice isTournament={isTournament} isSittingOut={me.isSittingOut} onReturn={game.sitIn} />
            {!me.isSittingOut && (
              <OwnActions game={game} state={state} me={me} sounds={sounds} settings={settings} />
            )}
          </>
        ) : (
          <div className={classes.guest}>
            {game.error && <p role="alert">{game.error}</p>}
            <SeatRotationControl
              currentRotation={preferredSeatRotation}
              maxSeats={maxSeats}
              onChange={(rotation) => updatePreference('preferredSeatRotation', rotation)}
            />
          </div>
        )}
      </div>

      {opened && isMyTurn && turn && <TurnCall turn={turn} onReturn={close} />}
      {!isSpectator && me && (
        <>
          <RunItTwiceVote
            playerId={me.playerId}
            proposal={game.runItTwiceProposal}
            onVote={game.voteRunItTwice}
          />
          <BombPotVote playerId={me.playerId} proposal={game.bombPotProposal} onVote={game.voteBombPot} />
        </>
      )}
      <TableMenu
        isOpen={opened === 'menu'}
        onClose={close}
        isSoundOn={isSoundOn}
        onSound={() => setIsSoundOn(!isSoundOn)}
        onTopUp={me && !isPractice && !isTournament && isBetween ? () => open('chips') : undefined}
        onLook={() => open('look')}
        onSettings={openSettings}
        onLeave={askToLeave}
      />
      <SeatBuyInDialog
        isOpen={opened === 'seat' && !me}
        onClose={close}
        onConfirm={(seat, amount) => {
          close()
          buyIn(seat, amount)
        }}
        selectedSeat={chosenSeat}
        occupiedSeats={drawn.players.map(({ seatNumber }) => seatNumber)}
        positions={[drawn.dealerSeat, drawn.smallBlindSeat, drawn.bigBlindSeat]}
        maxSeats={maxSeats}
        minBuyIn={minBuyIn}
        maxBuyIn={maxBuyIn}
        playerBalance={playerBalance}
        bigBlind={drawn.bigBlind}
      />
      {me && (
        <AddChipsDialog
          isOpen={opened === 'chips'}
          onClose={close}
          onConfirm={(_, amount) => {
            close()
            if (isBetween) topUp(amount)
            else toast.error('Докупка доступна только между раздачами')
          }}
          currentSeat={me.seatNumber}
          currentStack={me.stack}
          maxBuyIn={maxBuyIn}
          playerBalance={playerBalance}
          bigBlind={drawn.bigBlind}
        />
      )}
      <HostTableSettingsPanel
        isOpen={opened === 'settings'}
        onClose={close}
        settings={settings}
        onSave={save}
        isHost={isAdmin}
      />
      <TablePersonalizationPanel isOpen={opened === 'look'} onClose={close} maxSeats={maxSeats} />
    </div>
  )
}
