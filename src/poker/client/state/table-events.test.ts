import { readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import type { TableEvent } from './event-step.ts'
import { followTable } from './table-events.ts'
import { openView, type TableMemory } from './table-view.ts'

type Frame = [ms: number, event: TableEvent]

/** What a player of three has heard of two hands: a bet that nobody calls, and an all-in. */
const EVENING = readFileSync(new URL('recorded-evening.jsonl', import.meta.url), 'utf8')
  .trim()
  .split('\n')
  .map((line): Frame => JSON.parse(line))

const START = 1_800_000_000_000

/** Follows messages, and what was put off, in the order of their times, up to a moment. */
function replay(frames: readonly Frame[], until = Number.POSITIVE_INFINITY) {
  const waiting = [...frames]
  const sent: string[] = []
  const views: TableMemory[] = []
  let last = openView('table', 'anna')
  for (;;) {
    waiting.sort(([one], [other]) => one - other)
    const [ms, event] = waiting.shift() ?? []
    if (ms === undefined || !event || ms > until) return { view: last, views, sent }
    const { view: next, later, send } = followTable(last, event, START + ms)
    for (const { afterMs, event } of later) waiting.push([ms + afterMs, event])
    sent.push(...send.map(({ type }) => type))
    if (next !== last) views.push(next)
    last = next
  }
}

it('shows an evening as it was played', () => {
  const { views, sent } = replay(EVENING)
  const phases = views.map(({ tableState }) => `${tableState?.handId?.slice(0, 2)} ${tableState?.phase}`)
  expect(phases.filter((phase, at) => phase !== phases[at - 1])).toEqual([
    'undefined waiting',
    '47 preflop',
    '47 flop',
    '47 showdown',
    '3f preflop',
    '3f showdown',
    'c7 preflop',
  ])
  const winners = views.flatMap(({ showdownResult }) => showdownResult?.winners ?? [])
  expect([...new Set(winners.map(({ playerId, amount }) => `${playerId} ${amount}`))]).toEqual([
    'anna 140',
    'anna 1890',
  ])
  // The evening breaks off in the middle of a turn.
  expect(sent).toEqual(['get_state', 'ping'])
})

const anna = { id: 'anna', seat: 0, stack: 500 }
const boris = { id: 'boris', seat: 1, stack: 500 }
const state = { handId: 'h', phase: 'flop', pot: 40, players: [anna, boris], mySeat: 0, timeBankSeconds: 30 }
const turn = { currentPlayerSeat: 0, phase: 'flop', actionStartTime: START, actionTimeTotal: 20 }
const result = { winners: [{ id: 'anna', amount: 40 }], reason: 'all_folded' }

it.each<[string, Frame[], ms: number, object]>([
  [
    'a refusal goes with the time of the one before',
    [
      [0, { type: 'error', error: 'Рано' }],
      [3000, { type: 'error', error: 'Мало' }],
    ],
    4999,
    { error: 'Мало' },
  ],
  ['a refusal goes by itself', [[0, { type: 'error', error: 'Рано' }]], 5000, { error: null }],
  [
    'a hand begins once',
    [[100, { type: 'handStarted', state: { ...state, pot: 0 } }]],
    100,
    { tableState: { pot: 40 } },
  ],
  [
    'a start without a name during a hand is none',
    [[100, { type: 'hand_started' }]],
    100,
    { tableState: { phase: 'flop' } },
  ],
  [
    'one wins by folds at once',
    [[0, { type: 'handEnd', data: result }]],
    0,
    { tableState: { pot: 0, players: [{ stack: 540 }, {}] } },
  ],
  [
    'and is seen for a moment',
    [[0, { type: 'handEnd', data: result }]],
    399,
    { showdownResult: { winners: [{}] } },
  ],
  ['and no longer', [[0, { type: 'handEnd', data: result }]], 400, { showdownResult: null }],
  [
    'bets are on their way for as long as there are many',
    [[0, { type: 'bets_collected', bets: [{}, {}, {}] }]],
    939,
    { betsBeingCollected: { bets: { length: 3 } } },
  ],
  [
    'and then lie in the pot',
    [[0, { type: 'bets_collected', bets: [{}, {}, {}] }]],
    940,
    { betsBeingCollected: null },
  ],
  [
    'somebody else is moved to another table',
    [[0, { type: 'player_moved', playerId: 'boris', newTableId: 'other' }]],
    0,
    { playerMovedToTable: null },
  ],
  [
    'one is moved oneself',
    [[0, { type: 'player_moved_to_other_table', player_id: 'anna', new_table_id: 'other', new_seat: 4 }]],
    0,
    { playerMovedToTable: { newTableId: 'other', newSeat: 4 } },
  ],
  [
    'the time bank begins when the time is over, though nobody has said so yet',
    [[0, { type: 'turn_changed', ...turn, timeRemaining: 20 }]],
    19_500,
    { turn: { isTimeBank: true, length: 30 } },
  ],
  [
    'who comes back in the middle of a turn sees what is left of it',
    [
      [12_000, { type: 'table_state', state: { ...state, ...turn, timeRemaining: 8 } }],
      [12_000, { type: 'turn_changed', ...turn, timeRemaining: 8 }],
    ],
    12_000,
    { turn: { endsAt: START + 20_000 } },
  ],
  [
    'what is said of others leaves the time alone',
    [
      [0, { type: 'turn_changed', ...turn, timeRemaining: 20 }],
      [9000, { type: 'player_disconnected', data: { playerId: 'boris' } }],
    ],
    9000,
    { turn: { endsAt: START + 20_000 }, tableState: { players: [{}, { isDisconnected: true }] } },
  ],
])('%s', (_, frames, ms, expected) => {
  const { view } = replay([[-10_000, { type: 'state', state }], ...frames], ms)
  expect(view).toMatchObject(expected)
})

it('looks again after a result that no new hand follows', () => {
  const rest = { type: 'table_state', state: { ...state, handId: null, phase: 'waiting', pot: 0 } }
  const end: Frame[] = [
    [0, { type: 'state', state }],
    [100, { type: 'handEnd', data: result }],
    [1600, rest],
  ]
  expect(replay(end, 2099).sent).toEqual([])
  expect(replay(end).sent).toEqual(['get_state'])
  expect(replay([...end, [2110, rest]]).view).toMatchObject({ tableState: { phase: 'waiting' } })
})

it('remembers the newest fifty words', () => {
  const said = Array.from({ length: 60 }, (_, at): Frame => [at, { type: 'chat', message: `${at}` }])
  const { chatMessages } = replay(said).view
  expect([chatMessages.length, chatMessages[0]?.text]).toEqual([50, '10'])
})
