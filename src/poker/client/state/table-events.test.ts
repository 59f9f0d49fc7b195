/*
 * Plays recorded and hand-written server messages through followTable and checks the view that
 * anna gets. In replay a server's frame goes through readMessage together with the view so far,
 * the result goes to followTable, and whatever that schedules is queued among the frames still
 * waiting. Time is nothing but the number in front of a frame, so seconds of delay cost nothing
 * and 399 ms can be told from 400 exactly. The tests look at the view reached at some ms or at the
 * end, or at the views on the way there.
 */
import { readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import { readMessage } from './incoming.ts'
import { followTable, type OwnEvent, type TableEvent } from './table-events.ts'
import { openView, type TableMemory } from './table-view.ts'

/**
 * The ms count from START and may be negative. isOwn marks an event that goes to followTable as it
 * is; without it the frame is first read as a server's message.
 */
type Frame = [ms: number, frame: object, isOwn?: boolean]

/**
 * Each line holds one JSON array. Without trim the newline at the end would leave an empty last
 * line, on which JSON.parse throws.
 */
const readFrames = (file: string) =>
  readFileSync(new URL(file, import.meta.url), 'utf8')
    .trim()
    .split('\n')
    .map((line): Frame => JSON.parse(line))

/** What a player of three has heard of two hands: a bet that nobody calls, and an all-in. */
const EVENING = readFrames('recorded-evening.jsonl')

/**
 * A fixed moment, so that deadlines such as START + 21_200 can be expected to the millisecond.
 */
const START = 1_800_000_000_000

/** Follows messages, and what was put off, in the order of their times, up to a moment. */
function replay(frames: readonly Frame[], until = Number.POSITIVE_INFINITY) {
  // A copy, because sort, shift and push below would change the caller's array, and tests replay
  // the same frames several times.
  const waiting = [...frames]
  const sent: string[] = []
  const views: TableMemory[] = []
  let last = openView('anna')
  for (;;) {
    // Sorting on every round puts newly scheduled events in their place. The sort is stable, so at
    // the same ms a frame given by the test goes before an event that was scheduled on the way.
    waiting.sort(([one], [other]) => one - other)
    // An empty queue gives [] and so an undefined ms, which ends the loop.
    const [ms, frame, isOwn] = waiting.shift() ?? []
    // What is due exactly at `until` still runs: a clear due at 400 has happened with until = 400,
    // but not with 399.
    if (ms === undefined || !frame || ms > until) return { view: last, views, sent }
    // followTable puts event.state in place of the whole table, so whatever a message leaves out
    // has to be filled in from the view so far.
    const event: TableEvent | undefined = isOwn ? (frame as OwnEvent) : readMessage(frame, last)
    if (!event) continue
    const { view: next, later, send } = followTable(last, event, START + ms)
    // Marked as own, so that it skips readMessage when its time comes.
    for (const { afterMs, event } of later) waiting.push([ms + afterMs, event, true])
    sent.push(...send.map(({ type }) => type))
    // followTable gives back the same object for a dropped message or an own event without effect,
    // and such steps leave no entry.
    if (next !== last) views.push(next)
    last = next
  }
}

it('shows an evening as it was played', () => {
  // Without a limit the queue runs dry, so timers after the last frame fire too. The ping comes
  // from there: 8 seconds pass in a turn that nothing ends. Pings put off in earlier turns are not
  // sent, as their key no longer fits. The get_state follows 250 ms after the hand that ended in a
  // showdown.
  const { views, sent } = replay(EVENING)
  // A table without a hand prints 'undefined' for its id.
  const phases = views.map(({ tableState }) => `${tableState?.handId?.slice(0, 2)} ${tableState?.phase}`)
  // Many views in a row share hand and phase; the filter keeps one only where the pair differs
  // from the one before.
  expect(phases.filter((phase, at) => phase !== phases[at - 1])).toEqual([
    'undefined waiting',
    '47 preflop',
    '47 flop',
    '47 showdown',
    '3f preflop',
    '3f showdown',
    'c7 preflop',
  ])
  // A result stays in the view for a while and turns up in several views, so the Set of strings
  // counts a winner with his amount once.
  const winners = views.flatMap(({ result }) => result?.winners ?? [])
  expect([...new Set(winners.map(({ playerId, amount }) => `${playerId} ${amount}`))]).toEqual([
    'anna 140',
    'anna 1890',
  ])
  // The evening breaks off in the middle of a turn.
  expect(sent).toEqual(['get_state', 'ping'])
})

it('reads out what others do, all of it once and several moves together', () => {
  // The Set goes by identity: followTable makes a new spokenMoves object for each reading, and the
  // following views carry the same one on.
  const told = new Set(replay(EVENING).views.flatMap(({ spokenMoves }) => spokenMoves ?? []))
  const read = [...told].map(({ moves }) =>
    moves.map(({ playerId, action, amount }) => `${playerId} ${action} ${amount}`).join(', '),
  )
  // Anna's own moves are missing, but her wins are read out. 'clara fold 0, anna win 140' is a
  // single reading because the win joins the moves that are still untold when the hand completes.
  expect(read).toEqual([
    'clara raise 60',
    'boris fold 20',
    'clara fold 0, anna win 140',
    'boris fold 10, clara allin 940',
    'anna win 1890',
  ])
})

/** A hand, a rebuy and a move, as a server of another make tells them: in its own names, and no more than it has to. */
it.each<[string, number, object]>([
  [
    'gives everybody who plays his cards and his blind',
    1100,
    {
      tableState: {
        ...{
          handId: 'h1',
          phase: 'preflop',
          smallBlind: 25,
          mySeat: 1,
          myCards: ['Th', 'Td'],
          actionTimer: 20,
        },
        players: [
          { playerId: 'boris', holeCards: ['??', '??'], betAmount: 50 },
          { playerId: 'anna', betAmount: 25 },
        ],
      },
    },
  ],
  ['counts a turn by the table', 1200, { turn: { length: 20, endsAt: START + 21_200 } }],
  [
    'goes on to the next street',
    4300,
    {
      tableState: { phase: 'flop', currentBet: 0, communityCards: ['2c', 'Ts', 'Kd'], myCards: ['Th', 'Td'] },
    },
  ],
  ['opens a time bank of which nothing is said', 24_300, { turn: { isTimeBank: true, length: 40 } }],
  [
    'takes a state without players for what has changed',
    26_100,
    { tableState: { phase: 'turn', pot: 1000, players: [{ stack: 950 }, { stack: 450 }] } },
  ],
  [
    'keeps shown cards open while the board is dealt',
    28_000,
    { tableState: { phase: 'showdown', players: [{ holeCards: ['Kh', 'Ks'] }, {}] } },
  ],
  [
    'names the winner as soon as he is announced, and his hand',
    29_000,
    {
      result: {
        winners: [{ playerId: 'boris', amount: 1000 }],
        communityCards: ['2c', 'Ts', 'Kd', '5h', '9c'],
        showdownPlayers: [{ handName: 'Тройка' }, { handName: 'Тройка' }],
      },
      tableState: { pot: 1000 },
    },
  ],
  ['pays him once', 30_000, { tableState: { pot: 0, players: [{ stack: 1950 }, { stack: 450 }] } }],
  ['offers the rebuy to whom it is meant', 33_000, { rebuyOffer: { endsAt: START + 63_000 } }],
  [
    'shows what was bought, and the new blinds',
    42_000,
    { tableState: { phase: 'waiting', bigBlind: 100, players: [{}, { stack: 500 }] } },
  ],
  ['stays where others leave', 43_000, { movedTo: null }],
  ['and follows when its table is broken up', 44_000, { movedTo: 'next' }],
])('another server’s table %s', (_, ms, expected) => {
  // Each row replays the recording from its start, so rows don't depend on each other.
  // toMatchObject checks the named fields alone, but arrays must agree in length: [{}, { stack:
  // 500 }] demands two players and says nothing about the first. The turn looked at in 1200 has 20
  // seconds and ends at START + 21_200.
  expect(replay(readFrames('recorded-other-server.jsonl'), ms).view).toMatchObject(expected)
})

/**
 * Server spelling on purpose: id and bet_amount have to come out as playerId and betAmount in the
 * views expected below.
 */
const anna = { id: 'anna', seat: 0, stack: 500, bet_amount: 20 }
const boris = { id: 'boris', seat: 1, stack: 500 }
/**
 * Winning this pot of 40 takes anna from 500 to the expected stack of 540. The 30 seconds are the
 * length expected of the time bank that opens by itself.
 */
const state = { handId: 'h', phase: 'flop', pot: 40, players: [anna, boris], mySeat: 0, timeBankSeconds: 30 }
/**
 * The turn runs from START to START + 20_000. A message at 12_000 with 8 seconds remaining must
 * lead to the same end.
 */
const turn = { currentPlayerSeat: 0, phase: 'flop', actionStartTime: START, actionTimeTotal: 20 }
/**
 * The reason makes this a result that is shown for 400 ms instead of 2000.
 */
const result = { winners: [{ id: 'anna', amount: 40 }], reason: 'all_folded' }

// Several rows stand at the edge of a timer. The refusal at 3000 goes at 8000, and the clear that
// the older one scheduled for 5000 must leave it alone, hence 7999. The move at 1500 likewise
// outlives the clear at 2000 and goes at 3500. That the repeated start of hand 'h' keeps the pot
// of 40 rests on readMessage, since followTable would take the state of a start that has an id.
// The time bank is looked for at 19_500, before the end at 20_000, because turn_over is scheduled
// OVER_MS ahead.
it.each<[string, Frame[], ms: number, object]>([
  [
    'a refusal stays for its whole time after an older one',
    [
      [0, { type: 'error', error: 'Рано' }],
      [3000, { type: 'error', error: 'Мало' }],
    ],
    7999,
    { error: 'Мало' },
  ],
  [
    'what somebody does is seen as long as what was done just before',
    [
      [0, { type: 'player_action', playerId: 'boris', actionType: 'check' }],
      [1500, { type: 'player_action', playerId: 'anna', actionType: 'bet', amount: 40 }],
    ],
    3499,
    { lastAction: { playerId: 'anna', amount: 40 } },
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
    'the next hand ends what was asked and said before it, though nobody has heard it begin',
    [
      [0, { type: 'bomb_pot_proposal', players: ['anna'] }],
      [0, { type: 'tournament_break', event: 'break_started', durationSeconds: 300 }],
      [90, { type: 'hand_end', ...result }],
      [100, { type: 'table_state', state: { ...state, handId: 'next' } }],
    ],
    100,
    { bombPotProposal: null, tournamentBreak: null, result: null },
  ],
  [
    'one wins by folds at once',
    [[0, { type: 'handEnd', data: result }]],
    0,
    { tableState: { pot: 0, players: [{ stack: 540 }, {}] } },
  ],
  ['and is seen for a moment', [[0, { type: 'handEnd', data: result }]], 399, { result: { winners: [{}] } }],
  ['and no longer', [[0, { type: 'handEnd', data: result }]], 400, { result: null }],
  [
    'an announced winner is looked at for as long as his server says',
    [[0, { type: 'winner_announcement', winners: [anna], highlightDuration: 1000 }]],
    3599,
    { result: { winners: [{ playerId: 'anna' }] } },
  ],
  [
    'bets that are collected lie in the pot alone',
    [[0, { type: 'bets_collected', bets: [{}, {}, {}] }]],
    0,
    { tableState: { pot: 40, players: [{ betAmount: 0 }, { betAmount: 0 }] } },
  ],
  [
    'so they do once the next street is dealt',
    [[0, { type: 'phaseChange', phase: 'turn' }]],
    0,
    { tableState: { currentBet: 0, players: [{ betAmount: 0 }, {}] } },
  ],
  [
    'one sees his own cards at the end, though the server shows only the others',
    [
      [0, { type: 'deal', cards: ['Ah', 'Ad'] }],
      [0, { type: 'hand_end', winner: anna, showdownPlayers: { ...boris, cards: ['Kh', 'Kd'] } }],
    ],
    0,
    { result: { showdownPlayers: [{ playerId: 'boris' }, { playerId: 'anna', holeCards: ['Ah', 'Ad'] }] } },
  ],
  [
    'who has won may be said at his seat',
    [[0, { type: 'hand_end', pot: 40, state: { ...state, players: [{ ...anna, is_winner: true }, boris] } }]],
    0,
    { result: { winners: [{ playerId: 'anna', amount: 40 }] } },
  ],
  [
    'cards that were shown stay open, however the server writes hidden ones',
    [
      [0, { type: 'showdown_reveal', playerId: 'boris', holeCards: ['Kh', 'Kd'] }],
      [100, { type: 'state', state: { ...state, players: [anna, { ...boris, cards: ['XX', 'XX'] }] } }],
    ],
    100,
    { tableState: { players: [{}, { holeCards: ['Kh', 'Kd'] }] } },
  ],
  [
    'blinds that rise during a hand are those of the next one, and everybody is dealt in there',
    [
      [0, { type: 'settings_updated', settings: { smallBlind: 50, bigBlind: 100 } }],
      [100, { type: 'hand_end', ...result }],
      [200, { type: 'hand_started', state: { handId: 'next' } }],
      [300, { type: 'deal', cards: ['Ah', 'Ad'], state: { phase: 'preflop', players: [anna, boris] } }],
    ],
    300,
    { tableState: { bigBlind: 100, players: [{}, { holeCards: ['??', '??'] }] } },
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
    { turn: { endsAt: START + 20_000 }, tableState: { players: [{}, { status: 'disconnected' }] } },
  ],
])('%s', (_, frames, ms, expected) => {
  // Hand 'h' is on the table ten seconds before time 0, so the first frame of a row meets a hand
  // that is already going on.
  const { view } = replay([[-10_000, { type: 'state', state }], ...frames], ms)
  expect(view).toMatchObject(expected)
})

it('tells hands apart that have no ids, and ends them where nobody describes the table afterwards', () => {
  // The own seat comes as text here. It has to leave the reader in the same type as a player's
  // seat, because findOwn compares the two with ===.
  const seats = { players: [{ ...anna, bet_amount: 0 }, boris], mySeat: '0' }
  const playing = { ...seats, phase: 'preflop', pot: 30 }
  // Whether a start without an id is a repetition depends on the time since the last one that
  // counted. The one at 100 is dropped, or Ah Ad would be lost. The one at 1200 comes exactly 1200
  // ms after the first and begins a second hand. The one at 2300 comes 1100 ms after that and is
  // dropped, which keeps Kh Kd.
  const frames: Frame[] = [
    [0, { type: 'hand_started', state: playing }],
    [0, { type: 'deal', cards: ['Ah', 'Ad'] }],
    [100, { type: 'hand_started', state: playing }],
    [200, { type: 'phase_change', phase: 'flop', state: { ...seats, pot: 80 } }],
    [300, { type: 'hand_end', result }],
    [1200, { type: 'hand_started', state: playing }],
    [1300, { type: 'deal', cards: ['Kh', 'Kd'] }],
    [2300, { type: 'hand_started' }],
  ]
  const at = (ms: number) => replay(frames, ms).view.tableState
  expect(at(200)).toMatchObject({ phase: 'flop', myCards: ['Ah', 'Ad'], players: [{ betAmount: 0 }, {}] })
  expect(at(300)).toMatchObject({ phase: 'waiting', myCards: [], players: [{ stack: 540 }, {}] })
  expect(at(1200)).toMatchObject({ phase: 'preflop', myCards: [] })
  // The server named neither hand, yet followTable knows a next hand by its different handId, so
  // the ids in the view must differ.
  expect(at(1200)?.handId).not.toBe(at(200)?.handId)
  expect(at(2300)).toMatchObject({ phase: 'preflop', myCards: ['Kh', 'Kd'] })
})

it('waits, once a result has been seen that no new hand follows', () => {
  // With handId null this is no next hand for followTable; a next hand would clear the result at
  // once.
  const rest = { type: 'table_state', state: { ...state, handId: null, phase: 'waiting', pot: 0 } }
  // Without a reason the result is shown for 2000 ms, from 100 to 2100. The state at 1600 must not
  // cut that short, so at 2000 both are in the view.
  const end: Frame[] = [
    [0, { type: 'state', state }],
    [100, { type: 'handEnd', data: { ...result, reason: null } }],
    [1600, rest],
  ]
  expect(replay(end, 2000).view).toMatchObject({ result: {}, tableState: { phase: 'waiting' } })
  // No limit, so the clear at 2100 has run.
  expect(replay(end).view.result).toBeNull()
})

it('remembers the newest fifty words', () => {
  // Messages '0' to '59' come one ms apart, so the newest fifty begin with '10'.
  const said = Array.from({ length: 60 }, (_, at): Frame => [at, { type: 'chat', message: `${at}` }])
  const { chatMessages } = replay(said).view
  expect([chatMessages.length, chatMessages[0]?.message]).toEqual([50, '10'])
})

it('shows own words until the table hears them, and gives back those that it never did', () => {
  // The words travel as one object, which give_up later looks for by identity.
  const say = (ms: number, message: string): Frame => [ms, { type: 'say', words: { message } }, true]
  // Boris's chat at 900 leaves both own messages waiting, and anna's at 1000 takes off the older
  // one. The refusal at 1300 names the second and gives it back as unsaid. The words of 2000 get
  // no answer at all.
  const frames: Frame[] = [
    [0, { type: 'table_state', state: { players: [anna, boris], mySeat: 0 } }],
    say(100, 'го играть'),
    say(400, 'кто рейзил?'),
    [900, { type: 'chat', playerId: boris.id, message: 'я' }],
    [1000, { type: 'chat', playerId: anna.id, message: 'го играть' }],
    [1300, { type: 'error', error: 'Не так быстро', unsaid: 'кто рейзил?' }],
    say(2000, 'ау'),
  ]
  const at = (ms: number) => {
    const { unheard, unsaid, error } = replay(frames, ms).view
    return [unheard.map(({ message }) => message), unsaid?.message, error]
  }
  expect(at(900)).toEqual([['го играть', 'кто рейзил?'], undefined, null])
  expect(at(1000)).toEqual([['кто рейзил?'], undefined, null])
  expect(at(1300)).toEqual([[], 'кто рейзил?', 'Не так быстро'])
  // Saying something new drops the words given back before, while the refusal of 1300 stays until
  // 6300.
  expect(at(2000)).toEqual([['ау'], undefined, 'Не так быстро'])
  // Give_up is due at 2000 + 8000, exactly this ms.
  expect(at(10_000)).toEqual([[], 'ау', 'Сообщение не дошло'])
})
