/*
 * Turns the messages that end a hand into changes of the client's view: the final result, cards
 * turned over in an all-in, one player's reveal, and the announcement of winners. Each exported
 * handler reads a message, returns the members of the view to change, and leaves delayed work to
 * the step through `later` or `clear`. The longest path is `completeHand`: it searches the
 * message's nested places, pays the winners on the table that is held, marks cards and hands
 * there, and lays this over any state that came along.
 */
import { evaluateShowdown } from '../../cards/showdown.ts'
import { type Change, onPlayer, onTable, type Step, takeOwn, unpack } from './event-step.ts'
import {
  firstOf,
  isFaceUpCard,
  isSource,
  normalizeCardCode,
  normalizeCardList,
  parseFlag,
  readNumber,
  readText,
  type Source,
} from './reading.ts'
import {
  addShown,
  type HandWinner,
  normalizeShowdownPlayers,
  normalizeTableState,
  normalizeWinners,
  type ShowdownPlayer,
  type TableState,
} from './snapshot.ts'
import type { TableMemory } from './table-view.ts'

/**
 * As long as `SHOWDOWN_HOLD_MS` in snapshot.ts, which keeps open cards in sight when a new
 * snapshot comes. If only one of them changes, the result and the cards no longer end together.
 */
const SHOWDOWN_MS = 2000
const FOLDED_MS = 400

/** The end of a hand may be told at the top, packed, or packed once more. */
function findEnd(message: Source) {
  const data = unpack(message)
  // The first of the three that is an object counts. The empty object lets the lookups below run
  // without a check for null.
  const resultOf = (source: Source) =>
    [source.result, source.showdownResult, source.handResult].find(isSource) ?? {}
  // The order decides: a place is searched under each of the names before the next place gets its
  // turn, so a second name in the data beats a first name at the top. Null is passed over, but 0,
  // false and an empty list count as found and end the search.
  const places = [data, resultOf(data), resultOf(message), message]
  return (...names: string[]) =>
    places
      .flatMap((place) => names.map((name) => place[name]))
      .find((value) => value !== undefined && value !== null)
}

/**
 * Without a showdown, a winner or a face-up card the message changes at most the table. Otherwise
 * it also stores a result, counts it and plans its removal.
 */
export function completeHand(message: Source, step: Step): Change | undefined {
  const { view, now } = step
  const find = findEnd(message)
  const winners = normalizeWinners(find('winners', 'winner'))
  const board = normalizeCardList(find('communityCards', 'community_cards'))
  const told = normalizeShowdownPlayers(find('showdownPlayers', 'showdown_players'))
  const state = isSource(message.state) ? message.state : null
  // The message's own list comes first, then the players of its state, then a guess from the table
  // that is held. This chain works because `normalizeShowdownPlayers` gives undefined, not an
  // empty list, when nobody can be shown.
  const shown = told ?? normalizeShowdownPlayers(state?.players) ?? (view.tableState && guessShown(view))
  // A readable flag settles it, even when it says false. Only without one does the phase decide,
  // and it goes through `normalizeTableState` so that its spelling doesn't matter.
  const isShowdown =
    parseFlag(find('showdown', 'is_showdown')) ??
    normalizeTableState({ phase: find('phase') ?? state?.phase }, '').phase === 'showdown'
  const isFolded = ['all_folded', 'fold'].includes(String(find('reason')))
  if (isShowdown) step.later(250, { type: 'ask', message: { type: 'get_state' } })

  const isSeen =
    isShowdown || winners.length > 0 || shown?.some(({ holeCards }) => holeCards.some(isFaceUpCard))
  // Spreading null adds nothing, so a message without a state ends here as an empty change.
  if (!isSeen) {
    const next = state ? { tableState: normalizeTableState(state, view.tableId) } : {}
    return { ...next, ...(state && takeOwn(state, step)) }
  }

  // The same number goes into the view and into the delayed message, which ties the clearing to
  // this result and not to a later one.
  const showdowns = view.showdowns + 1
  step.later(isFolded ? FOLDED_MS : SHOWDOWN_MS, { type: 'clear_showdown', showdown: showdowns })
  // A name from the server stands. Otherwise the hand is worked out, which needs both the winner's
  // cards and a board in the message.
  const named = winners.map((winner) => {
    const cards = shown?.find(({ playerId }) => playerId === winner.playerId)?.holeCards
    const handName =
      winner.handName ?? (cards && board ? evaluateShowdown(cards, board)?.handNameRu : undefined)
    return { ...winner, handName }
  })
  // Only the held table is paid. If the message brings a state, `addShown` takes cards, names and
  // marks from here but no stacks, so the winnings aren't added on top of the server's own
  // numbers.
  const held =
    view.tableState && markShowdown(payWinners(view.tableState, winners), winners, shown ?? [], board)
  const next = state && normalizeTableState(state, view.tableId)
  return {
    showdowns,
    showdownAt: now,
    showdownResult: {
      winners: named,
      pot: firstOf(message, 'data.pot pot', readNumber) ?? 0,
      showdownPlayers: shown ?? undefined,
      communityCards: board,
    },
    tableState: next
      ? { ...next, phase: 'showdown', players: held ? addShown(next.players, held.players) : next.players }
      : held,
    ...(state && takeOwn(state, step)),
  }
}

/** Everybody who is still in, with the cards that are known of him. */
function guessShown({ tableState, mySeat, myCards }: TableMemory): ShowdownPlayer[] {
  return (tableState?.players ?? [])
    .filter(({ isFolded }) => !isFolded)
    .map(({ playerId, name, seatNumber, holeCards }) => {
      // The viewer's own cards may be known apart from the table, so they come first for his seat.
      // Whoever has fewer than two known cards gets two hidden ones.
      const known = seatNumber === mySeat && myCards.length > 1 ? myCards : holeCards
      const cards = known.length > 1 ? known.map(normalizeCardCode) : ['??', '??']
      return { playerId, name, seatNumber, holeCards: cards, isFolded: false }
    })
}

function payWinners(state: TableState, winners: readonly HandWinner[]): TableState {
  // Without winners nobody would receive the pot, so the pot and the bets stay on the table.
  if (!winners.length) return state
  return {
    ...state,
    pot: 0,
    currentBet: 0,
    currentPlayerSeat: null,
    players: state.players.map((player) => ({
      ...player,
      stack: player.stack + (winners.findLast(({ playerId }) => playerId === player.playerId)?.amount ?? 0),
      betAmount: 0,
      totalBetInHand: 0,
    })),
  }
}

/** Who has won, with what, and by which cards. */
function markShowdown(
  state: TableState,
  winners: readonly HandWinner[],
  shown: readonly ShowdownPlayer[],
  board: readonly string[] = state.communityCards,
): TableState {
  // A single entry with four cards makes it Omaha for everybody, so that all hands are evaluated
  // by the same rules.
  const isOmaha = shown.some(({ holeCards }) => holeCards.length === 4)
  const players = state.players.map((player) => {
    const isHis = ({ playerId }: { playerId: string }) => playerId === player.playerId
    const winner = winners.find(isHis)
    const entry = shown.find((one) => isHis(one) && !one.isFolded)
    // Without cards to show, a player keeps what he has. A winner among them, for example after
    // everybody else has folded, still gets his mark and the name of his hand.
    if (!entry) return winner ? { ...player, isWinner: true, handName: winner.handName } : player
    // The indices come from this evaluation alone, and without a result they become empty lists,
    // which removes those of an earlier hand. Its name for the hand also goes before the ones that
    // the server tells.
    const hand = evaluateShowdown(entry.holeCards, board, isOmaha)
    return {
      ...player,
      holeCards: entry.holeCards,
      isWinner: Boolean(winner),
      bestCards: entry.bestCards ?? winner?.bestCards ?? [],
      handName: hand?.handNameRu ?? entry.handName ?? winner?.handName,
      winningCardIndices: hand?.winningCardIndices ?? [],
      communityCardIndices: hand?.communityCardIndices ?? [],
    }
  })
  return { ...state, phase: 'showdown', players }
}

export function showAllIn(message: Source, step: Step): Change | undefined {
  const told = unpack(message)
  const entries = Array.isArray(told.players) ? told.players : []
  const players = normalizeShowdownPlayers(entries) ?? []
  // 0 stands for a pot that wasn't told: the table then keeps its own, while the result below
  // carries the 0.
  const pot = firstOf(told, 'pot', readNumber) ?? 0
  return {
    ...onTable(step, (state) => ({
      phase: 'showdown',
      pot: pot > 0 ? pot : state.pot,
      players: state.players.map((player) => {
        // Entries with fewer than two cards were dropped above, so their players stay as they are.
        const shown = players.find(({ playerId }) => playerId === player.playerId)
        // The raw entry is needed here, because a `ShowdownPlayer` has no all-in flag.
        const entry = entries.find((one) => firstOf(one, 'playerId', readText) === player.playerId)
        const isAllIn = firstOf(entry, 'isAllIn', parseFlag) ?? player.isAllIn
        return shown ? { ...player, holeCards: shown.holeCards, isAllIn } : player
      }),
    })),
    showdownReveals: players.map(({ playerId, name, seatNumber, holeCards }, revealIndex) => ({
      ...{ playerId, playerName: name, seatNumber, holeCards, revealIndex },
      revealDelay: 0,
      isWinner: false,
    })),
    showdownResult: {
      winners: [],
      pot,
      showdownPlayers: players,
      communityCards: step.view.tableState?.communityCards ?? [],
    },
  }
}

export function reveal(message: Source, step: Step): Change | undefined {
  const told = unpack(message)
  // The message itself is the player's entry and counts as a list of one. Without an id or with
  // fewer than two cards nothing is left, and the view doesn't change.
  const [shown] = normalizeShowdownPlayers(told) ?? []
  if (!shown) return undefined
  // Reveals add up. One without an index takes the length of the list so far: the first gets 0,
  // the third gets 2.
  const { showdownReveals } = step.view
  const { playerId, seatNumber, holeCards, handName, bestCards } = shown
  const isWinner = told.isWinner === true
  return {
    ...onPlayer(step, playerId, { holeCards, handName, bestCards: bestCards ?? [], isWinner }),
    showdownReveals: [
      ...showdownReveals,
      {
        ...{ playerId, seatNumber, holeCards, handName, bestCards, isWinner },
        playerName: firstOf(told, 'playerName name', readText) ?? 'Unknown',
        revealIndex: firstOf(told, 'revealIndex', readNumber) ?? showdownReveals.length,
        revealDelay: firstOf(told, 'revealDelay', readNumber) ?? 0,
      },
    ],
  }
}

export function announceWinners(message: Source, step: Step): Change | undefined {
  const told = unpack(message)
  const winners = normalizeWinners(told.winners)
  const times = {
    potSlideDelay: firstOf(told, 'potSlideDelay', readNumber) ?? 600,
    highlightDuration: firstOf(told, 'highlightDuration', readNumber) ?? 2500,
    celebrationDuration: firstOf(told, 'celebrationDuration', readNumber) ?? 2000,
  }
  // The three times run one after another, so the announcement and the reveals go after their sum:
  // 600 + 2500 + 2000 = 5100 ms by default.
  step.clear(times.potSlideDelay + times.highlightDuration + times.celebrationDuration, {
    winnerAnnouncement: null,
    showdownReveals: [],
  })
  // Marks are only added here: players who aren't among these winners keep the mark they have.
  return {
    ...onTable(step, ({ players }) => ({
      players: players.map((player) =>
        winners.some(({ playerId }) => playerId === player.playerId) ? { ...player, isWinner: true } : player,
      ),
    })),
    winnerAnnouncement: {
      ...times,
      winners,
      pot: firstOf(told, 'pot', readNumber) ?? 0,
      isSplitPot: firstOf(told, 'isSplitPot', parseFlag) ?? winners.length > 1,
      timestamp: step.now,
    },
  }
}
