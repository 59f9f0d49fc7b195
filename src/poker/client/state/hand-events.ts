/*
 * Turns messages about the course of a hand into changes of the remembered table: its start, the
 * collecting of bets, a new phase and the time bank. A handler leaves the view itself alone and
 * returns just the members that change, or undefined where there is nothing to do. Snapshots go
 * through takeSnapshot, smaller changes through onTable, which needs a table to be held already.
 * What is shown only for a while is removed by a change scheduled with step.clear.
 */
import { type Change, FRESH, onTable, type Step, takeSnapshot, unpack } from './event-step.ts'
import { firstOf, isSource, parseEpochMs, readNumber, readText, type Source } from './reading.ts'
import { hasBets, normalizeTableState } from './snapshot.ts'
import type { SeatBet } from './table-view.ts'

/**
 * Counts only for a start without an id, where nothing else tells a repeat from a new hand.
 */
const BETWEEN_STARTS_MS = 1200

/**
 * The same start may arrive more than once, and a repeat must not wipe cards and bets. With an id,
 * the held and the last hand are compared; without one, traces of play or a very recent start mark
 * a repeat.
 */
export function startHand(message: Source, step: Step): Change | undefined {
  const { view, now } = step
  const held = view.tableState
  const id =
    firstOf(message, 'state.handId state.hand_id state.currentHandId state.current_hand_id', readText) ??
    firstOf(message, 'data.state.handId data.state.hand_id data.state.currentHandId', readText)
  // Before the phase leaves 'waiting', bets and hole cards alone are no sign of play.
  const isInHand =
    held?.handId &&
    (held.phase === 'showdown' ||
      held.communityCards.length > 0 ||
      held.pot > 0 ||
      held.currentBet > 0 ||
      held.currentPlayerSeat !== null ||
      (held.phase !== 'waiting' && (hasBets(held) || held.players.some((one) => one.holeCards.length))))
  // Without an id and with no hand in play, a start 1000 ms after the last is passed over, and one
  // after 1200 ms is taken.
  const isKnown = id
    ? id === held?.handId || id === view.lastHandId
    : isInHand || now - view.handStartedAt < BETWEEN_STARTS_MS
  if (isKnown) return undefined
  const begun: Change = {
    handStartedAt: now,
    lastHandId: id ?? view.lastHandId,
    showdowns: view.showdowns + 1,
    showdownAt: 0,
    showdownResult: null,
    bombPotActive: null,
    lastAction: null,
    myCards: [],
    ...onTable(step, ({ players }) => ({
      phase: 'waiting',
      communityCards: [],
      secondBoard: [],
      players: players.map((player) => ({ ...player, ...FRESH, betAmount: 0, isFolded: false })),
    })),
  }
  // The snapshot is merged into the view as already cleared, not into the last hand's cards and
  // bets. What it brings is spread last and wins; a message without a state leaves the cleared
  // table.
  return { ...begun, ...takeSnapshot(message, { ...step, view: { ...view, ...begun } }) }
}

export function collectBets(message: Source, step: Step): Change | undefined {
  const sent = unpack(message)
  const named = [sent.betPositions, sent.bets, sent.collectedBets].find((list) => Array.isArray(list)) as
    | unknown[]
    | undefined
  // An empty list counts like a missing one: the bets are then read off the players at the held
  // table.
  const bets: SeatBet[] = named?.length
    ? named.map((bet) => ({
        playerId: firstOf(bet, 'playerId', readText) ?? '',
        seatNumber: firstOf(bet, 'seatNumber', readNumber) ?? 0,
        amount: firstOf(bet, 'amount', readNumber) ?? 0,
      }))
    : (step.view.tableState?.players ?? [])
        .filter(({ betAmount }) => betAmount > 0)
        .map(({ playerId, seatNumber, betAmount }) => ({ playerId, seatNumber, amount: betAmount }))
  if (!bets.length) return undefined
  const stagger = firstOf(sent, 'staggerDelay', readNumber) ?? 80
  // Long enough for the collection, the stagger of the bets and 200 ms more: three bets without
  // delays of their own take 500 + 3 × 80 + 200 = 940 ms.
  const wait = (firstOf(sent, 'collectionDelay', readNumber) ?? 500) + bets.length * stagger + 200
  step.clear(wait, { betsBeingCollected: null })
  return { betsBeingCollected: { bets, timestamp: step.now, isBombPot: sent.isBombPot === true } }
}

/** What may stand beside the snapshot and then counts more. */
const BESIDE = {
  phase: 'phase',
  communityCards: 'communityCards community_cards',
  currentPlayerSeat: 'currentPlayerSeat current_player_seat',
  actionStartTime: 'actionStartTime action_start_time',
  actionTimeTotal: 'actionTimeTotal action_time_total',
  timeRemaining: 'timeRemaining time_remaining',
  isTimeBankPhase: 'isTimeBankPhase is_time_bank_phase',
}

export function changePhase(message: Source, step: Step): Change | undefined {
  const beside = Object.fromEntries(
    Object.entries(BESIDE).flatMap(([field, names]) => {
      // A null counts as not sent, so it doesn't overwrite what the snapshot or the held table
      // says.
      const value = firstOf(message, names, (found) => found ?? undefined)
      return value === undefined ? [] : [[field, value]]
    }),
  )
  const preDealDelay = firstOf(message, 'preDealDelay', readNumber)
  const dealDelay = firstOf(message, 'dealDelay', readNumber)
  const snapshot = isSource(message.state) ? { ...message.state, ...beside } : null
  const change = snapshot
    ? takeSnapshot({ state: snapshot }, step)
    : onTable(step, (state) => {
        // The whole table is normalized for the sake of the new members, but only those of the
        // phase are taken from the outcome.
        const told = normalizeTableState({ ...state, ...beside }, state.tableId)
        const { phase, communityCards, currentPlayerSeat, actionStartTime, timeRemaining, isTimeBankPhase } =
          told
        // Falls back to the table's usual time, not to the last total, which may have been that of
        // a time bank.
        const actionTimeTotal = firstOf(beside, 'actionTimeTotal', readNumber) ?? state.actionTimer
        return {
          ...{ phase, communityCards, currentPlayerSeat, actionStartTime, timeRemaining, isTimeBankPhase },
          actionTimeTotal,
        }
      })
  if (preDealDelay === undefined && dealDelay === undefined) return change
  const timings = { preDealDelay: preDealDelay ?? 0, dealDelay: dealDelay ?? 0 }
  // Delays of 1000 and 600 ms are kept for 2100 ms; one that is missing counts as 0.
  step.clear(timings.preDealDelay + timings.dealDelay + 500, { phaseTimings: null })
  const phase = change?.tableState?.phase ?? 'waiting'
  return { ...change, phaseTimings: { ...timings, phase } }
}

/**
 * Takes effect only if the message names the acting player, by seat or by id. Otherwise the empty
 * change leaves the table as it is, so a late message can't alter the next player's clock.
 */
export function startTimeBank(message: Source, step: Step): Change | undefined {
  const told = unpack(message)
  const seat = firstOf(told, 'seat', readNumber)
  const id = firstOf(told, 'playerId', readText)
  return onTable(step, (state) => {
    const acting = state.players.find(({ seatNumber }) => seatNumber === state.currentPlayerSeat)
    if (
      state.currentPlayerSeat === null ||
      (seat !== state.currentPlayerSeat && (!id || id !== acting?.playerId))
    )
      return {}
    const isMine = seat !== undefined && seat === step.view.mySeat
    // A length of 0 falls through like a missing one. The own seat then gets the table's time bank
    // or 30 seconds; for others the 0 lets the times already held stand.
    const length =
      (firstOf(told, 'actionTimeTotal', readNumber) ?? firstOf(told, 'timeUsed', readNumber)) ||
      (isMine ? state.timeBankSeconds || 30 : 0)
    return {
      isTimeBankPhase: isMine || state.isTimeBankPhase,
      actionStartTime: firstOf(told, 'actionStartTime', parseEpochMs) ?? state.actionStartTime,
      actionTimeTotal: length || state.actionTimeTotal || 30,
      timeRemaining: length || state.timeRemaining,
    }
  })
}
