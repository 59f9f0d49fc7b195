/*
 * Turns the server's snapshot into what the player can do: act, raise within limits, straddle, or
 * buy more chips. A player without chips and cards gets a message in place of the panel. Otherwise
 * `ProActionPanel` gets the numbers, and its handlers call `game` with the snapshot that they were
 * drawn from.
 */
import { Button } from '@mantine/core'
import { useState } from 'react'
import type { PlayerEntry, Snapshot, TableSettings } from '../protocol.ts'
import { usePokerPreferences } from '../table-kit/preferences.ts'
import type { PokerSounds } from '../table-kit/sounds.ts'
import { ProActionPanel } from './actions/ProActionPanel.tsx'
import { StraddleControls } from './actions/StraddleControls.tsx'
import { straddleKind } from './actions/straddle-seats.ts'
import { Message } from './notices/Message.tsx'
import type { GameServerTable } from './use-game-table.ts'

interface OwnActionsProps {
  game: GameServerTable
  state: Snapshot
  me: PlayerEntry
  /** He has cards that may still win. */
  isInHand: boolean
  sounds: PokerSounds
  settings: Partial<TableSettings>
  /** Where chips are sold. */
  onTopUp?: () => void
  /**
   * Chips are on their way for the next hand, so no more are offered in the message.
   */
  isToppedUp: boolean
}

/** What a player may do at this table now. */
export function OwnActions({ game, state, me, isInHand, sounds, settings, ...chips }: OwnActionsProps) {
  const { showPotOdds } = usePokerPreferences().preferences
  // Held here and not in `StraddleControls`, so the choice survives while those controls are
  // hidden.
  const [isAuto, setIsAuto] = useState(false)
  const { phase, currentBet, minRaise, smallBlind, bigBlind, players } = state
  const isBetween = phase === 'waiting' || phase === 'showdown'
  // Seat numbers of those who are active and have chips, in ascending order. The comparison is
  // needed because a plain sort would put 10 before 2.
  const seats = players
    .filter(({ status, stack }) => status === 'active' && stack)
    .map(({ seatNumber }) => seatNumber)
    .sort((one, other) => one - other)
  // A straddle is offered only from two big blinds up: with a big blind of 50, a stack of 100 is
  // enough and 99 isn't.
  const kind = me.stack >= 2 * bigBlind ? straddleKind(me.seatNumber, { ...state, seats }, settings) : null
  // Both are checked because someone who is all-in has no stack left but still has cards, and
  // keeps the panel.
  if (!me.stack && !game.myCards.length)
    return (
      <Message text={chips.isToppedUp ? 'Фишки придут к следующей раздаче' : 'Фишки закончились'}>
        {chips.onTopUp && !chips.isToppedUp && (
          <Button size="lg" fullWidth onClick={chips.onTopUp}>
            Докупить фишки
          </Button>
        )}
      </Message>
    )
  // Raises are totals, not additions: with 900 in the stack and 100 already bet, the most is 1000.
  // A `minRaise` that isn't above the current bet is replaced by that bet plus a big blind, so 100
  // and 50 give 150. Straddles are open only between hands.
  return (
    <ProActionPanel
      isInHand={isInHand}
      isHalted={phase === 'waiting' && Boolean(state.halt || state.playersNeeded)}
      isMyTurn={game.isMyTurn}
      canCheck={game.canCheck}
      callAmount={game.callAmount}
      minRaise={minRaise > currentBet ? minRaise : currentBet + bigBlind}
      maxRaise={me.stack + me.betAmount}
      currentBet={currentBet}
      pot={state.pot}
      myStack={me.stack}
      smallBlind={smallBlind}
      handId={state.handId}
      turn={state.turn}
      onFold={() => game.fold(state)}
      onCheck={() => game.check(state)}
      onCall={() => game.call(state)}
      onRaise={(total) => game.raise(total, state)}
      onAllIn={() => game.allIn(state)}
      sounds={sounds}
      disabled={!game.isConnected}
      refusal={game.error}
      showPotOdds={showPotOdds}
      straddle={
        kind && (
          <StraddleControls
            kind={kind}
            bigBlind={bigBlind}
            handId={state.handId}
            isOpen={isBetween}
            onStraddleRequest={game.requestStraddle}
            autoStraddleEnabled={isAuto}
            onAutoStraddleChange={setIsAuto}
          />
        )
      }
    />
  )
}
