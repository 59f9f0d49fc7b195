/*
 * Checks which scenes come out when table states follow each other. Short made-up sequences cover
 * single rules, such as when a hand counts as new, and the recorded hand covers a whole game. The
 * helpers open a view on the first state and feed it the rest, so a test looks at the views that
 * result and needs no page to draw on.
 */
import { expect, it } from 'vitest'
import { RECORDED_HAND } from '../recorded-hand.ts'
import type { Phase, TableState } from '../table-state.ts'
import { followTable, openTable, type View } from './scenes.ts'

const first = RECORDED_HAND[0] as TableState
/**
 * The id is 'a' unless given; a state without one needs an explicit null, because undefined would
 * bring the default back.
 */
const at = (phase: Phase, handId: string | null = 'a', changes: Partial<TableState> = {}): TableState => ({
  ...first,
  phase,
  handId,
  ...changes,
})

/**
 * There is one view for each state, in the same order, so `[1]` holds the scenes between the first
 * and the second state.
 */
const watch = ([opening, ...states]: TableState[]) => {
  const views = [openTable(opening ?? first)]
  for (const state of states) views.push(followTable(views.at(-1) as View, state))
  return views
}
const countDeals = (views: View[]) =>
  views.flatMap((view) => view.scenes).filter(({ kind }) => kind === 'deal').length

// Opening the table before or on the flop counts as a deal too, which is why two hand ids in a row
// give 2.
it.each<[string, TableState[], deals: number, isDealt: boolean]>([
  ['a hand is dealt once', [at('waiting', null), at('preflop'), at('preflop'), at('flop')], 1, true],
  ['its name may come late', [at('waiting', null), at('preflop', null), at('preflop'), at('flop')], 1, true],
  ['another name is another hand', [at('preflop'), at('preflop', 'b')], 2, true],
  ['also after one whose name came late', [at('preflop', null), at('preflop'), at('preflop', 'b')], 2, true],
  [
    'a name that is missing for a moment changes nothing',
    [at('preflop'), at('flop', null), at('flop')],
    1,
    true,
  ],
  ['who comes at the turn sees no cards of others', [at('turn'), at('river')], 0, false],
  ['a hand may begin with the flop', [at('waiting', null), at('flop')], 1, true],
  ['between hands nobody has cards', [at('preflop'), at('waiting', null)], 1, false],
])('%s', (_, states, deals, isDealt) => {
  const views = watch(states)
  expect(countDeals(views)).toBe(deals)
  expect(views.at(-1)?.isDealt).toBe(isDealt)
})

// Undefined means that no street is played: the turn needs the flop right before it, and the river
// the turn.
it.each<[Phase, Phase, readonly number[] | undefined]>([
  ['preflop', 'flop', [0, 1, 2]],
  ['flop', 'turn', [3]],
  ['preflop', 'turn', undefined],
  ['turn', 'river', [4]],
  ['flop', 'river', undefined],
  ['river', 'showdown', undefined],
])('from %s to %s the slots %j are dealt', (before, after, slots) => {
  const street = watch([at(before), at(after)])[1]?.scenes.find((scene) => scene.kind === 'street')
  expect(street?.slots).toEqual(slots)
})

it('takes from the server only the delays that it names', () => {
  // The 400 is the table's own pace for a flop, kept because only `dealDelay` is named.
  const [street] = followTable(openTable(at('preflop')), at('flop'), { dealDelay: 50 }).scenes
  expect(street).toMatchObject({ preDealDelay: 400, dealDelay: 50 })
})

it('plays a whole hand: bets come in at each street, everybody who wins gets his share, once', () => {
  const views = watch([...RECORDED_HAND])
  const kinds = views.flatMap(({ scenes }) => scenes.map(({ kind }) => kind))
  // The turn is checked through, so the river comes without a collect. The river bets come in at
  // the showdown, and the pot is paid one state later.
  expect(kinds).toEqual([
    'deal',
    'street',
    'collect',
    'street',
    'collect',
    'street',
    'collect',
    'reveal',
    'pay',
    'deal',
  ])
  const pay = views.flatMap((view) => view.scenes).find((scene) => scene.kind === 'pay')
  expect(pay?.shares).toEqual([
    { seatNumber: 3, amount: 3000 },
    { seatNumber: 6, amount: 3150 },
    { seatNumber: 0, amount: 3150 },
  ])
  // The same winners seen twice must not be paid twice, even when the state is a new object.
  const won = RECORDED_HAND.find((state) => state.winners) as TableState
  expect(watch([won, { ...won }])[1]?.scenes).toEqual([])
})

it('neither makes chips nor loses any in the recorded hand', () => {
  // Bets are already part of the pot, so pot and stacks are the whole sum: 89,550 in each state.
  const chips = RECORDED_HAND.map(({ pot, players }) => players.reduce((sum, { stack }) => sum + stack, pot))
  expect(new Set(chips).size).toBe(1)
})

it('turns over the cards that join the board while hands lie open', () => {
  // The phase stays the same, so no street is dealt, and the hole cards are unknown, so nothing is
  // revealed. Only the new slot is left.
  const open = at('showdown', 'a', { communityCards: ['Qs', 'Jh', '4d'] })
  const scenes = watch([open, { ...open, communityCards: ['Qs', 'Jh', '4d', 'Tc'] }])[1]?.scenes
  expect(scenes).toEqual([{ kind: 'turn-over', slots: [3] }])
})
