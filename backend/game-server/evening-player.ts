/*
 * Plays a poker table the way a person at a screen would, and later holds what was seen and wanted
 * against the stored hands. Each change of the view may start a delayed vote, return or decision
 * on the given clock. Along the way the player collects the end of each hand, his wishes and any
 * refusals. The final check uses up the wishes as it matches them, so it can run only once on the
 * same people.
 */
import { expect } from 'vitest'
import type { GameTable, GameView } from '../../src/poker/client/game-table.ts'
import type { Clock } from './clock.ts'

const between = (from: number, to: number) => from + Math.random() * (to - from)

/** The table as everybody has to see it. What is one's own, or changes while one looks, is left out. */
export function publicView({ tableState, result }: GameView): string {
  const {
    handId,
    phase,
    turn,
    pot,
    dealerSeat,
    smallBlindSeat,
    bigBlindSeat,
    players = [],
  } = tableState ?? {}
  // The strings are compared as a whole, so the order of keys and players counts. The result's
  // board goes before the table's.
  return JSON.stringify({
    handId,
    phase,
    turn,
    pot,
    dealerSeat,
    smallBlindSeat,
    bigBlindSeat,
    board: result?.communityCards ?? tableState?.communityCards,
    won: result?.winners.map(({ playerId, amount }) => [playerId, amount]),
    players: players.map(({ playerId, seatNumber, stack, betAmount, isFolded }) =>
      [playerId, seatNumber, stack, betAmount, isFolded].join(),
    ),
  })
}

type Wish = 'fold' | 'check' | 'call' | 'raise' | 'allin'

/**
 * A wish can be stored under another name: a call or raise that takes the last chips as all-in,
 * and a raise where nothing was bet as a bet.
 */
const STORED_AS: Record<Wish, string[]> = {
  fold: ['fold'],
  check: ['check'],
  call: ['call', 'all-in'],
  raise: ['bet', 'raise', 'all-in'],
  allin: ['all-in'],
}

/** Somebody who does what his screen offers him, after a while, and sometimes taps twice. */
export function playAtTable(table: GameTable, clock: Clock) {
  /** What he has seen at the end of each hand, and what he wanted to do in it. */
  const results = new Map<string, string>()
  const wishes = new Map<string, Wish[]>()
  const refusals: string[] = []
  let error: string | null = null
  // The last turn for which a decision was scheduled. Further views of the same turn then start no
  // second timer.
  let decided: number | null = null
  let isComingBack = false
  let asked: unknown = null

  /** Says yes to bomb pots and second boards. */
  function vote({ bombPotProposal, runItTwiceProposal }: GameView) {
    const question = bombPotProposal ?? runItTwiceProposal
    if (question && question !== asked)
      clock.after(between(300, 3000), () => {
        const say = bombPotProposal ? table.voteBombPot : table.voteRunItTwice
        say(true)
      })
    // Also set when no question is open, so that the next one counts as new.
    asked = question
  }

  function decide() {
    const { tableState: state, bombPotProposal, runItTwiceProposal } = table.getView()
    const me = state?.players.find(({ seatNumber }) => seatNumber === state.mySeat)
    // Up to six seconds have passed since the decision was scheduled, so the view is read again,
    // and a turn that has gone by is left alone.
    if (!state || !me || state.currentPlayerSeat !== state.mySeat || state.turn !== decided) return
    if (bombPotProposal || runItTwiceProposal) refusals.push('A question lies over his buttons')
    const due = state.currentBet - me.betAmount
    const chance = Math.random()
    let deed: Wish = due > 0 ? 'call' : 'check'
    if (chance < 0.15 && due > 0) deed = 'fold'
    // The least raise is a total for the round, so chips already bet count too: with 30 left and
    // 10 bet, a raise to 40 is possible.
    if (chance > 0.8 && state.minRaise <= me.stack + me.betAmount) deed = 'raise'
    // Later lines override earlier ones: with something due, 0.1 folds, 0.5 calls, 0.9 raises if
    // the chips suffice, and 0.98 goes all in.
    if (chance > 0.97) deed = 'allin'
    const deeds = {
      fold: table.fold,
      check: table.check,
      call: table.call,
      raise: () => table.raise(state.minRaise),
      allin: table.allIn,
    }
    const hand = state.handId ?? ''
    wishes.set(hand, [...(wishes.get(hand) ?? []), deed])
    deeds[deed]()
    // The second tap is not noted as a wish. If it were stored as another call or raise, the final
    // check would find no wish left for it.
    if (Math.random() < 0.2) deeds[deed]()
  }

  table.subscribe(() => {
    const view = table.getView()
    const { tableState: state, result } = view
    // An error that stays on the screen through several views is noted once.
    if (view.error && view.error !== error) refusals.push(view.error)
    error = view.error
    vote(view)
    if (state?.handId && result?.winners.length && !results.has(state.handId))
      results.set(state.handId, publicView(view))
    const me = state?.players.find(({ seatNumber }) => seatNumber === state.mySeat)
    if (me?.status === 'sitting_out' && !isComingBack) {
      isComingBack = true
      clock.after(3000, () => {
        isComingBack = false
        table.sitIn()
      })
    }
    if (!state || !me || state.currentPlayerSeat !== state.mySeat || state.turn === decided) return
    decided = state.turn
    clock.after(between(300, 6000), decide)
  })

  return { table, results, refusals, wishes }
}

interface PlayedHand {
  id?: string
  actions: { player_id?: string; action_type?: string }[]
}

/** The same end on all screens, and nothing done that nobody wanted. */
export function checkEvening(people: Record<string, ReturnType<typeof playAtTable>>, hands: PlayedHand[]) {
  for (const { id = '', actions } of hands) {
    // Whoever missed the end of a hand adds nothing, so a hand nobody saw passes as well.
    const seen = Object.values(people).flatMap(({ results }) => results.get(id) ?? [])
    expect(new Set(seen).size, seen.join('\n')).toBeLessThan(2)
    for (const { player_id = '', action_type = '' } of actions) {
      // The server itself checks or folds for somebody who is silent.
      if (action_type === 'fold' || action_type === 'check') continue
      const wishes = people[player_id]?.wishes.get(id) ?? []
      const at = wishes.findIndex((wish) => STORED_AS[wish].includes(action_type))
      // Has to come before the splice, which would remove the last wish if the index were -1.
      expect(at, `${player_id}: ${action_type}`).toBeGreaterThan(-1)
      wishes.splice(at, 1)
    }
  }
  expect(Object.values(people).flatMap(({ refusals }) => refusals)).toEqual([])
}
