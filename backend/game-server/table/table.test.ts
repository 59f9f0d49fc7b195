/*
 * Plays hands at a test table and checks what its clients hear and what its records keep. Players
 * send messages, the clock is moved by hand, and then the tests read a client's state, the
 * messages that it has heard, or the stored hands. Passing 0 milliseconds moves no time but lets
 * what was sent take effect, so it stands between sending and expecting. Some tests change the
 * records behind the table's back to imitate an administrator, a new level or a deleted player.
 * One long random game checks that chips add up, that hidden cards stay hidden and that stored
 * hands can be replayed.
 */
import { expect, it, vi } from 'vitest'
import { sum } from '../../../src/core/sum.ts'
import type { HandHistoryItem } from '../../../src/poker/hands/hand-record.ts'
import { buildReplayData } from '../../../src/poker/hands/replay/replay.ts'
import type { ServerMessage, WatchedSeat, WatchedTable } from '../../../src/poker/protocol.ts'
import { readIncoming } from '../incoming.ts'
import type { HandRecord } from '../records.ts'
import { cardsIn, openTestTable, type TestPlayer } from '../testing.ts'
import { replayRecord } from './replay-record.ts'

const MINUTE = 60_000
/**
 * Milliseconds that the tests let pass for a hand to begin, after players sit down or after the
 * hand before it.
 */
const START = 4000

/**
 * The seat to act is read from the first player's state, so the first in the list must be somebody
 * who still gets news of the table. The answer is undefined when the turn belongs to nobody in the
 * list, which is why callers write turnOf(...)?.send.
 */
const turnOf = (players: readonly TestPlayer[]) => {
  const seat = players[0]?.state().currentPlayerSeat
  return players.find((player) => player.state().mySeat === seat)
}
/**
 * A seat as the records keep it, for tests that need chosen seats or stacks from the start instead
 * of players who sit down by themselves.
 */
const sit = (playerId: string, seat: number) => ({
  playerId,
  name: playerId,
  avatarUrl: null,
  isBot: false,
  seat,
  stack: 1000,
  isOut: false,
  notes: {},
})
const refusals = (player: TestPlayer) => player.all('error').map(({ error }) => error)

it('plays one street for two quick taps, and says why an act is impossible', async () => {
  const { clock, seat } = openTestTable()
  const players = await seat('a', 'b')
  await clock.pass(START)
  const small = turnOf(players)
  // The turn is read once and sent with all three messages. The refused raise to 25 doesn't use it
  // up, the first call does, and the second call then carries an old turn and is dropped without
  // an error.
  const { turn } = players[0]?.state() ?? {}
  small?.send({ type: 'action', actionType: 'raise', amount: 25, turn })
  small?.send({ type: 'action', actionType: 'call', turn })
  small?.send({ type: 'action', actionType: 'call', turn })
  await clock.pass(0)
  expect(small && refusals(small)).toEqual(['Ставка может быть от 40 до 1000'])
  const big = turnOf(players)
  expect(big).not.toBe(small)
  const late = players[0]?.state().turn
  big?.send({ type: 'action', actionType: 'check', turn: late })
  big?.send({ type: 'action', actionType: 'allin', turn: late })
  await clock.pass(0)
  // Two calls of the big blind of 20 make the pot of 40. The all-in was sent with the preflop
  // turn, so it must not count as a bet on the flop, and currentBet stays 0.
  expect(players[0]?.state()).toMatchObject({ phase: 'flop', pot: 40, currentBet: 0 })
})

it('takes words that a slow line brings together, and no flood of them', async () => {
  const { clock, seat } = openTestTable()
  const [a] = await seat('a', 'b')
  // All five are sent before the clock moves, so they arrive as one burst. The first three are
  // passed on; the other two come back in errors whose unsaid field holds the text, so that no
  // words are lost.
  for (const message of ['го', 'кто рейзил?', 'ау', 'ау!', 'ау!!']) a?.send({ type: 'chat', message })
  await clock.pass(0)
  expect(a?.all('chat').map(({ message }) => message)).toEqual(['го', 'кто рейзил?', 'ау'])
  expect(a?.all('error').map(({ unsaid }) => unsaid)).toEqual(['ау!', 'ау!!'])
})

it('gives a silent player his time bank, sits him out the second time, and his seat to others after ten minutes', async () => {
  const { clock, seat, records, table } = openTestTable()
  const [a, b] = await seat('a', 'b')
  await clock.pass(START)
  // Long enough for the usual time to run out, which starts the time bank instead of ending the
  // turn at once.
  await clock.pass(21_000)
  expect(a?.all('time_bank_activated')).toHaveLength(1)
  await clock.pass(5 * MINUTE)
  expect(a?.all('player_sitting_out')).toHaveLength(1)
  // Without the sitting out, silent players would be dealt hand after hand during these five
  // minutes.
  expect(records.hands.length).toBeLessThan(6)
  // This first wake comes before ten minutes of absence are over and must leave both seats alone;
  // the same wake after ten more minutes takes one.
  table.wake()
  await clock.pass(0)
  expect(records.table.seats).toHaveLength(2)
  await clock.pass(10 * MINUTE)
  table.wake()
  await clock.pass(0)
  expect(records.table.seats).toHaveLength(1)
  // The notices of both players are put into one list, so the test doesn't depend on which of them
  // loses his seat.
  const told = [a, b].flatMap((player) => player?.all('notice').map(({ text }) => text))
  expect(told).toEqual([expect.stringContaining('Вас долго не было')])
})

it('gives a player the newest of his connections, however late an older one arrives', async () => {
  const { clock, seat, enter } = openTestTable()
  await seat('a', 'b')
  // Attempt 2 enters before attempt 1 of the same window, as when an older connection was held up
  // on its way. The older one must hear nothing at all.
  const [newer, older] = [2, 1].map((attempt) => enter('a', { window: 'phone', attempt }))
  await clock.pass(START)
  expect(newer?.all('hand_started')).toHaveLength(1)
  expect(older?.heard).toEqual([])
  // Attempts are compared within one window: the laptop's attempt 1 takes over from the phone's
  // attempt 2. From then on the timeouts are heard on the laptop and not on the phone.
  const elsewhere = enter('a', { window: 'laptop', attempt: 1 })
  await clock.pass(MINUTE)
  expect(elsewhere.all('timeout')).not.toEqual([])
  expect(newer?.all('timeout')).toEqual([])
})

it('shows nobody the cards of somebody who sat on his seat before him', async () => {
  const { clock, seat, enter } = openTestTable()
  const players = await seat('a', 'b', 'c')
  await clock.pass(START)
  const leaver = turnOf(players)
  // Cards and seat are noted before he leaves, because his state shows no cards afterwards.
  const { myCards: cards = [], mySeat } = leaver?.state() ?? {}
  leaver?.send({ type: 'leave_table' })
  await clock.pass(0)
  // Three were dealt in and one has left, so this fold ends the hand and the seat can be given to
  // somebody new.
  turnOf(players.filter((player) => player !== leaver))?.send({ type: 'action', actionType: 'fold' })
  await clock.pass(0)
  const next = enter('d')
  next.send({ type: 'join_table', seatNumber: mySeat ?? 0 })
  await clock.pass(1000)
  expect(next.state().mySeat).toBe(mySeat)
  // Every message that the newcomer has heard is searched, not just his latest state, since one
  // message with the old cards would be enough to give them away.
  expect(next.heard.flatMap(cardsIn).filter((card) => cards.includes(card))).toEqual([])
})

it('tells somebody who has left, and is back before the hand is over, that he plays no more', async () => {
  const { clock, seat, enter } = openTestTable()
  const players = await seat('a', 'b', 'c')
  await clock.pass(START)
  // Somebody who isn't to act is chosen on purpose: his leaving can't be played as a fold at once,
  // because the turn is another player's.
  const leaver = players.find((player) => player !== turnOf(players))
  const playerId = leaver?.playerId ?? ''
  leaver?.send({ type: 'leave_table' })
  // He enters again before the clock moves, so the table deals with his leaving and his return in
  // one go, while the hand is still on.
  const back = enter(playerId)
  await clock.pass(0)
  const entry = ({ state }: TestPlayer) => state().players.find((one) => one.playerId === playerId)
  expect(back.state().myCards).toEqual([])
  expect(entry(back)?.isFolded).toBe(true)
  // The others still see the leaver as not folded, although he himself is told that he is. A fold
  // out of turn would tell them something before his turn comes.
  expect(players.flatMap((player) => (player === leaver ? [] : entry(player)?.isFolded))).toEqual([
    false,
    false,
  ])
  expect(back.all('notice')).toHaveLength(1)
})

it('sits somebody down who comes back to the seat that he has paid for, before the others', async () => {
  const { clock, records, enter } = openTestTable()
  const other = enter('b')
  await clock.pass(0)
  // The real method is kept before the spy replaces it, as the mock calls it to store the seat.
  const { seat } = records
  // Whatever seat is asked for, the records answer with seat 3, as they would for a place already
  // paid for. The player sends no join_table: entering alone must bring him to his seat, and the
  // other client must hear of it.
  vi.spyOn(records, 'seat').mockImplementationOnce((table, playerId) => seat(table, playerId, 3))
  const player = enter('a')
  await clock.pass(0)
  expect(player.state().mySeat).toBe(3)
  expect(other.all('player_joined')).toMatchObject([{ playerId: 'a', seatNumber: 3 }])
})

it('lets somebody take his seat whose first try was carried out but not answered', async () => {
  const { clock, records, enter } = openTestTable()
  const player = enter('a')
  // His entry is finished before the spy is set. Entering can ask the records for a seat too, as
  // the test above relies on, and would use up the one mocked answer.
  await clock.pass(0)
  const { seat } = records
  // The seat is stored first and the error thrown afterwards, like an answer lost on its way back.
  // The first join_table therefore ends in an error, and the second must accept the seat that is
  // already his.
  vi.spyOn(records, 'seat').mockImplementationOnce(async (...asked) => {
    await seat(...asked)
    throw new Error('No answer')
  })
  for (const _ of Array(2)) player.send({ type: 'join_table', seatNumber: 3 })
  await clock.pass(0)
  expect(player.all('error')).toHaveLength(1)
  expect(player.state().mySeat).toBe(3)
})

it('deals one hand at a time, whoever asks for chips meanwhile', async () => {
  const { clock, seat, records } = openTestTable({ bomb_pot_enabled: true, bomb_pot_interval: 0 })
  const players = await seat('a', 'b')
  await clock.pass(START)
  const begun = vi.spyOn(records, 'openHand')
  const [a, b] = players
  a?.send({ type: 'bomb_pot_vote', accept: true })
  // One vote is still open here. Each of these messages could make the table look whether it can
  // deal, and none may start a hand before the vote is decided.
  for (const _ of Array(5)) for (const type of ['add_chips', 'tournament_rebuy'] as const) b?.send({ type })
  await clock.pass(0)
  expect(begun).not.toHaveBeenCalled()
  b?.send({ type: 'bomb_pot_vote', accept: true })
  // Now the vote is complete and the requests arrive together with it; the ten requests before and
  // these five must still lead to a single openHand.
  for (const _ of Array(5)) b?.send({ type: 'add_chips' })
  await clock.pass(0)
  expect(begun).toHaveBeenCalledTimes(1)
  expect(a?.all('hand_started')).toHaveLength(1)
})

it('opens no hand for somebody who only looks on', async () => {
  const { clock, seat, enter, records } = openTestTable()
  const [player] = await seat('a')
  await clock.pass(START)
  const onlooker = enter('b')
  await clock.pass(START)
  // The spy is set after both waits, so attempts to open a hand during them aren't counted. The
  // same message then does nothing from the onlooker and opens a hand when the seated player sends
  // it.
  const opened = vi.spyOn(records, 'openHand')
  onlooker.send({ type: 'add_chips' })
  await clock.pass(0)
  expect(opened).not.toHaveBeenCalled()
  player?.send({ type: 'add_chips' })
  await clock.pass(0)
  expect(opened).toHaveBeenCalledTimes(1)
})

it('lets somebody go in the middle of a hand: he folds, the others play on, and the blinds go on in order', async () => {
  const { clock, seat, records } = openTestTable()
  const players = await seat('a', 'b', 'c')
  await clock.pass(START)
  const leaver = turnOf(players)
  leaver?.send({ type: 'leave_table' })
  await clock.pass(0)
  // From here on the leaver is left out, because turnOf and the expectations read the state of the
  // first in the list.
  const rest = players.filter((player) => player !== leaver)
  expect(rest[0]?.all('player_action').at(-1)).toMatchObject({
    playerId: leaver?.playerId,
    actionType: 'fold',
  })
  // With the leaver folded, this second fold of three players ends the hand.
  turnOf(rest)?.send({ type: 'action', actionType: 'fold' })
  await clock.pass(START)
  const [before, now] = [records.hands[0], rest[0]?.state()]
  expect(now?.players.map(({ playerId }) => playerId)).toEqual(rest.map(({ playerId }) => playerId))
  // Two players are left, so the button also posts the small blind. The big blind must have moved
  // on from the seat that had it in the stored first hand, so nobody pays it twice in a row.
  expect(now?.dealerSeat).toBe(now?.smallBlindSeat)
  expect(now?.bigBlindSeat).not.toBe(before?.big_blind_seat)
})

it('shows those who watch over it no card before it lies open, and the end as slowly as everybody', async () => {
  const { clock, seat, table, records } = openTestTable()
  const players = await seat('a', 'b')
  await clock.pass(START)
  // Boils the report for watchers down to numbers: seats with open cards, cards on the board, and
  // chips as stack plus total. Two players with 1000 each must give 2000 at every look, whether
  // the chips lie behind or in the pot.
  const look = () => {
    const { live_seats, live_table } = table.report().hand ?? {}
    const seats = live_seats as unknown as WatchedSeat[]
    const { board, spectators } = live_table as unknown as WatchedTable
    return {
      open: seats.filter(({ cards }) => cards).length,
      board: board.length,
      chips: sum(seats.map(({ stack, total }) => stack + total)),
      spectators,
    }
  }
  for (const _ of players) {
    turnOf(players)?.send({ type: 'action', actionType: 'allin' })
    await clock.pass(0)
  }
  // The stored hand already has all five cards while the report shows none. The outcome is known
  // at once, but watchers get it at the pace of the table: three cards after 2 seconds, five after
  // 4.5 more.
  expect(records.hands[0]?.community_cards).toHaveLength(5)
  const unseen = { open: 0, board: 0, chips: 2000, spectators: 0 }
  expect(look()).toEqual(unseen)
  await clock.pass(2000)
  expect(look()).toEqual({ ...unseen, open: 2, board: 3 })
  await clock.pass(4500)
  expect(look()).toEqual({ ...unseen, open: 2, board: 5 })
})

it('asks before a bomb pot and before a board runs twice, and takes silence for no', async () => {
  const { clock, seat, records } = openTestTable({
    bomb_pot_enabled: true,
    bomb_pot_double_board: true,
    bomb_pot_interval: 1,
    run_it_twice_enabled: true,
  })
  const players = await seat('a', 'b')
  await clock.pass(START)
  const all = (message: Parameters<TestPlayer['send']>[0]) => {
    for (const player of players) player.send(message)
  }
  // The clock passes after each act, because the next player can be found by his turn only when
  // the act before has been carried out.
  const allIn = async () => {
    for (const actionType of ['allin', 'allin', 'call'] as const) {
      turnOf(players)?.send({ type: 'action', actionType })
      await clock.pass(0)
    }
  }
  await allIn()
  expect(players[0]?.all('run_it_twice_proposal')).toHaveLength(1)
  // No cards are turned over while the question about two boards is open.
  expect(players[0]?.all('all_in_showdown')).toHaveLength(0)
  all({ type: 'run_it_twice_vote', accept: true })
  await clock.pass(10_000)
  expect(players[0]?.all('run_it_twice_boards')[0]?.boards.map((board) => board.length)).toEqual([5, 5])
  await clock.pass(5000)
  expect(players[0]?.all('bomb_pot_proposal')).toHaveLength(1)
  all({ type: 'bomb_pot_vote', accept: true })
  await clock.pass(0)
  // Each of the two has put in 40, which makes 80. The hand starts on the flop, and the second
  // board has its three cards from the beginning.
  expect(players[0]?.state()).toMatchObject({ phase: 'flop', pot: 80, secondBoard: { length: 3 } })
  await allIn()
  await clock.pass(30_000)
  // Still the one question from the first hand: a hand that has two boards already isn't asked
  // about running twice.
  expect(players[0]?.all('run_it_twice_proposal')).toHaveLength(1)
  expect(records.hands).toHaveLength(2)
})

it('tells who was deleted in the middle of a hand, him and the others', async () => {
  const { clock, seat, records } = openTestTable()
  const players = await seat('a', 'b', 'c')
  await clock.pass(START)
  // The seat vanishes from the records while the table is in the middle of a hand with three
  // players, and nobody wakes the table to tell it so. The folds below carry the hand on until it
  // finds out.
  records.table.seats = records.table.seats.filter(({ playerId }) => playerId !== 'b')
  await records.noteFarewell('', 'b', 'Ваш профиль удалён')
  for (const _ of players) {
    turnOf(players)?.send({ type: 'action', actionType: 'fold' })
    await clock.pass(0)
  }
  await clock.pass(10_000)
  const told = players.map((player) => player.all('notice').map(({ text }) => text))
  const reason = 'Игрок b удалён. Раздача отменена, ставки вернулись к игрокам'
  // All three hear why the hand was cancelled, and the deleted player also gets the farewell that
  // was stored for him.
  expect(told).toEqual([[reason], [reason, 'Ваш профиль удалён'], [reason]])
  // Stack and bet are added, so the check holds even if the next hand has begun and blinds are
  // posted: both must be back at 1000.
  expect(players[0]?.state().players.map(({ stack, betAmount }) => stack + betAmount)).toEqual([1000, 1000])
})

it('gives back what nobody can match before it asks whether a board runs twice', async () => {
  const { clock, enter } = openTestTable({
    run_it_twice_enabled: true,
    seats: [
      { ...sit('rich', 0), stack: 5000 },
      { ...sit('poor', 1), stack: 600 },
    ],
  })
  const players = ['rich', 'poor'].map((name) => enter(name))
  await clock.pass(START)
  for (const _ of players) {
    turnOf(players)?.send({ type: 'action', actionType: 'allin' })
    await clock.pass(0)
  }
  const [rich] = players
  expect(rich?.all('run_it_twice_proposal')).toHaveLength(1)
  // Of the 5000 just 600 can be matched, so 4400 go back at once and the pot is 2 × 600 = 1200
  // while the question is still open.
  expect(rich?.state()).toMatchObject({ pot: 1200, players: [{ stack: 4400 }, { stack: 0 }] })
  expect(rich?.all('bets_collected')[0]?.bets.map(({ amount }) => amount)).toEqual([600, 600])
  for (const player of players) player.send({ type: 'run_it_twice_vote', accept: true })
  await clock.pass(1000)
  const shown = rich?.all('all_in_showdown')[0]?.players ?? []
  // The rich player bet everything but has 4400 left after the return, so he isn't shown as all
  // in.
  expect(shown.filter(({ isAllIn }) => isAllIn).map(({ playerId }) => playerId)).toEqual(['poor'])
})

it('lets only those pay for a bomb pot who were asked, and asks again whoever has lost the question', async () => {
  const { clock, seat, enter } = openTestTable({ bomb_pot_enabled: true, bomb_pot_interval: 0 })
  const [a, b] = await seat('a', 'b')
  await clock.pass(START)
  const late = enter('late')
  // He sits down when the question has already been put to a and b, so his answer isn't waited for
  // and he mustn't pay.
  late.send({ type: 'join_table', seatNumber: 2 })
  a?.send({ type: 'bomb_pot_vote', accept: true })
  await clock.pass(3000)
  const [again, silent] = [enter('a'), enter('b')]
  await clock.pass(0)
  // On his new connection a isn't asked again, since his yes is already counted. The question goes
  // again to b alone, who hasn't answered.
  expect(again.all('bomb_pot_proposal')).toEqual([])
  expect(silent.all('bomb_pot_proposal')).toMatchObject([{ players: ['b'], timeoutSeconds: 6 }])
  silent.send({ type: 'bomb_pot_vote', accept: true })
  await clock.pass(0)
  expect(b?.all('bomb_pot_proposal')).toHaveLength(1)
  // The bomb pot costs 40 each: a and b go from 1000 to 960, and the latecomer keeps his 1000.
  expect(late.state().players.map(({ stack }) => stack)).toEqual([960, 960, 1000])
  const onlooker = enter(null)
  await clock.pass(0)
  expect(onlooker.all('bomb_pot_triggered')).toHaveLength(1)
})

it('waits for nobody who leaves, or sits out, while a bomb pot is voted on', async () => {
  const { clock, seat } = openTestTable({ bomb_pot_enabled: true, bomb_pot_interval: 0 })
  const [a, b, c, d] = await seat('a', 'b', 'c', 'd')
  await clock.pass(START)
  for (const player of [a, b]) player?.send({ type: 'bomb_pot_vote', accept: true })
  c?.send({ type: 'sit_out' })
  await clock.pass(0)
  // Two have agreed and c has dropped out by sitting out, but d still owes an answer. His leaving
  // is then the last thing that the vote waits for.
  expect(a?.all('bomb_pot_triggered')).toEqual([])
  d?.send({ type: 'leave_table' })
  await clock.pass(0)
  expect(a?.all('bomb_pot_triggered')).toHaveLength(1)
  // The pot of 80 is 40 from each of the two who agreed; c and d pay nothing.
  expect(a?.state()).toMatchObject({ phase: 'flop', pot: 80 })
})

it('announces a break once, to newcomers too, and deals as soon as an administrator ends it', async () => {
  // One object is shared by the test and the records, and the test changes its status on the way
  // to imitate the tournament's course.
  const tournament = { id: 't', name: 'T', status: 'running', level: 1, timeBankPerLevel: 0, dealsAt: 0 }
  const { table, clock, enter, records } = openTestTable({
    table_type: 'tournament',
    tournament,
    seats: [sit('a', 0), sit('b', 1)],
  })
  const { openHand } = records
  // During the break the table is answered without a hand being opened. The tournament is copied,
  // so a later change to the shared object doesn't reach what the table has already received.
  records.openHand = async (id) =>
    tournament.status === 'break' ? { ...records.table, tournament: { ...tournament } } : openHand(id)
  const player = enter('a')
  await clock.pass(START)
  const until = clock.now() + 10 * MINUTE
  Object.assign(tournament, { status: 'break', dealsAt: until })
  // Being woken three times with the same end of the break must not repeat the announcement.
  for (const _ of Array(3)) table.wake(false, until)
  await clock.pass(MINUTE)
  const late = enter(null)
  await clock.pass(0)
  const breaks = () => [player, late].map((one) => one.all('tournament_break').map(({ event }) => event))
  // The player hears both events. The onlooker came when the break was already on and is told just
  // that it has started.
  expect(breaks()).toEqual([['break_starting', 'break_started'], ['break_started']])

  // The break is ended after about one of its ten minutes, so the hand that follows can't come
  // from its planned end.
  Object.assign(tournament, { status: 'running', dealsAt: null })
  table.wake(true)
  await clock.pass(0)
  expect(late.all('hand_started')).toHaveLength(1)
  expect(breaks()[1]).toEqual(['break_started', 'break_ended'])
})

// The last column is the number of timeouts within 48 seconds. It is 2 just when both things are
// true: play is hand for hand and the page was closed on purpose. A lost line or an ordinary stage
// of the tournament gives 0 in the same time.
it.each([
  ['has closed the page hand for hand', 'hand_for_hand', true, 2],
  ['has lost his line hand for hand', 'hand_for_hand', false, 0],
  ['has closed the page', 'running', true, 0],
])(
  'counts the turns of one who %s without his time bank only where all tables wait for him',
  async (_, status, hasClosedPage, timeouts) => {
    const { table, clock, enter } = openTestTable({
      table_type: 'tournament',
      tournament: { id: 't', name: 'T', status, level: 1, timeBankPerLevel: 0, dealsAt: null },
      seats: [sit('a', 0), sit('b', 1)],
    })
    // The third client has no player behind it and stays connected, so the timeouts can be counted
    // after both players have left.
    const players = [enter('a'), enter('b'), enter(null)]
    await clock.pass(START)
    for (const player of players.slice(0, 2)) table.leave(Object.assign(player, { hasClosedPage }))
    await clock.pass(48_000)
    expect(players[2]?.all('timeout').length).toBe(timeouts)
  },
)

it('shows chips that are bought in the middle of a hand at once, and tells whose stack an administrator changes', async () => {
  const { clock, enter, records } = openTestTable({
    table_type: 'tournament',
    tournament: { id: 't', name: 'T', status: 'running', level: 1, timeBankPerLevel: 0, dealsAt: null },
    seats: [sit('a', 0), sit('b', 1), { ...sit('c', 2), stack: 0 }],
  })
  const [a, b, c] = [enter('a'), enter('b'), enter('c')]
  const stackOf = (playerId: string) =>
    a.state().players.find((player) => player.playerId === playerId)?.stack
  // Changes the stored seat directly, as a purchase or an administrator would, without telling the
  // table.
  const store = (playerId: string, stack: number) =>
    Object.assign(records.table.seats.find((seat) => seat.playerId === playerId) ?? {}, { stack })
  await clock.pass(START)
  store('c', 700)
  c.send({ type: 'tournament_rebuy' })
  await clock.pass(0)
  // The hand must still be on its first street, or the 700 chips could have come into view simply
  // because a new hand began.
  expect(a.state().phase).toBe('preflop')
  expect(stackOf('c')).toBe(700)

  turnOf([a, b])?.send({ type: 'action', actionType: 'fold' })
  await clock.pass(0)
  store('b', 5000)
  await clock.pass(START)
  const notices = [a, b, c].map((player) => player.all('notice').map(({ text }) => text))
  // Both c and b have new stacks, but c asked for his chips himself. A notice goes only to b, and
  // the number in it is grouped with a non-breaking space.
  expect(notices).toEqual([[], [expect.stringContaining('стало 5\u00a0000')], []])
})

it('notes with each hand of a tournament who is there, whatever another table has noted', async () => {
  const { clock, enter, records } = openTestTable({
    table_type: 'tournament',
    tournament: { id: 't', name: 'T', status: 'running', level: 1, timeBankPerLevel: 0, dealsAt: null },
    seats: [sit('a', 0), { ...sit('b', 1), notes: { isHere: true } }],
  })
  const a = enter('a')
  await clock.pass(START)
  turnOf([a])?.send({ type: 'action', actionType: 'fold' })
  // Enough time for the hand to end whoever is to act: a folds if it is his turn, and otherwise
  // the silent b runs out of time.
  await clock.pass(60_000)
  // The old note about b must be gone after the hand, not merely left as it was, while a is noted
  // as present.
  expect(records.table.seats.map(({ notes }) => notes.isHere)).toEqual([true, undefined])
})

it('shows and stores a hand with the blinds that it began with, whoever comes when the level has changed', async () => {
  const { clock, enter, records } = openTestTable({
    table_type: 'tournament',
    tournament: { id: 't', name: 'T', status: 'running', level: 1, timeBankPerLevel: 0, dealsAt: null },
    seats: [sit('a', 0), sit('b', 1)],
  })
  const players = ['a', 'b'].map((name) => enter(name))
  await clock.pass(START)
  // The level changes in the records while a hand is on. The onlooker who enters next must still
  // see 10 and 20 without an ante, and the hand must be stored so; the new blinds show with the
  // next hand.
  Object.assign(records.table, { small_blind: 50, big_blind: 100, ante: 10 })
  const onlooker = enter(null)
  await clock.pass(0)
  expect(onlooker.state()).toMatchObject({ smallBlind: 10, bigBlind: 20, ante: 0 })
  turnOf(players)?.send({ type: 'action', actionType: 'fold' })
  await clock.pass(START)
  expect(records.hands[0]).toMatchObject({ small_blind: 10, big_blind: 20, ante: 0 })
  expect(onlooker.state()).toMatchObject({ smallBlind: 50, bigBlind: 100, ante: 10 })
})

/** As the history of hands gets it. */
const readHand = (record: HandRecord): HandHistoryItem =>
  JSON.parse(JSON.stringify(record).replace(/_([a-z])(?=\w*":)/g, (_, letter) => letter.toUpperCase()))

/** Whoever looks at a hand again sees every chip at each step, and at the end the stacks that were stored. */
function checkReplay(hand: HandHistoryItem) {
  const steps = buildReplayData(hand).map(({ table }) => table)
  const chips = sum(hand.players.map(({ stackStart }) => stackStart))
  // The last step is left out of the sum, because the pot has been paid out by then and the rake
  // is gone from the table. That step is compared with the stored final stacks instead.
  for (const { players, pot } of steps.slice(0, -1)) {
    expect(sum(players.map(({ stack }) => stack)) + pot).toBe(chips)
    expect(Math.min(...players.map(({ stack }) => stack))).toBeGreaterThanOrEqual(0)
  }
  expect(steps.at(-1)?.players.map(({ stack }) => stack)).toEqual(
    hand.players.map(({ stackEnd }) => stackEnd),
  )
}

/** Until the showdown nobody is sent a card beside his own and the board. */
function checkSecrets(message: ServerMessage) {
  // Random play, however odd, must not make the table cancel a hand.
  if (message.type === 'error') expect(message.error).not.toMatch(/отменена/)
  if (!('state' in message) || message.state.phase === 'showdown') return
  const { myCards, communityCards, secondBoard } = message.state
  // The cards that a client may know are his own and those on both boards. Any other card found
  // anywhere in the message, not just in its state, fails the test.
  const known = [...myCards, ...communityCards, ...secondBoard]
  expect(cardsIn(message).filter((card) => !known.includes(card))).toEqual([])
}

it('plays an evening of six in which one message in ten is late, doubled, foreign or nonsense', async () => {
  const { clock, seat, records, table } = openTestTable({
    straddle_enabled: true,
    mississippi_straddle_enabled: true,
    run_it_twice_enabled: true,
    bomb_pot_enabled: true,
    button_ante_enabled: true,
    button_ante_amount: 20,
    rake_percent: 5,
    rake_cap: 40,
  })
  const players = await seat('a', 'b', 'c', 'd', 'e', 'f')
  const pick = <One>(list: readonly One[]) => list[Math.floor(Math.random() * list.length)] as One
  const nonsense = [
    '{',
    '[]',
    '{"type":"action"}',
    '{"type":"action","actionType":"raise","amount":-5}',
    'null',
  ]
  const strange = [
    { type: 'sit_out' },
    { type: 'sit_in', data: { postDead: true } },
    { type: 'straddle_request' },
    { type: 'join_table', seatNumber: 3 },
    { type: 'update_table_settings', settings: { bigBlind: 1 } },
    { type: 'add_chips' },
    { type: 'get_state' },
  ]
  // Each message goes through readIncoming as text, as if it came over the line. What that can't
  // read is dropped there, so nonsense must not reach the table.
  const say = (player: TestPlayer, sent: object | string) => {
    const message = readIncoming(typeof sent === 'string' ? sent : JSON.stringify(sent))
    if (message) table.hear(player, message)
  }
  for (let step = 0; step < 20_000; step++) {
    // Nine times out of ten the player to act is chosen, so that hands move on; otherwise anybody
    // speaks, often out of turn. When nobody is to act, a random player is taken as well.
    const player = Math.random() < 0.9 ? (turnOf(players) ?? pick(players)) : pick(players)
    const actionType = pick(['call', 'check', 'call', 'check', 'fold', 'raise', 'allin'])
    const amount = pick([20, 60, 200, 5000])
    const { turn } = player.state()
    // Act and amount are drawn without regard to the rules, so a check against a bet or a raise to
    // 5000 can come up. Such acts may be refused, but they must not upset the chips.
    say(player, { type: 'action', actionType, amount, turn })
    if (Math.random() < 0.1) say(pick(players), pick<object | string>([...nonsense, ...strange]))
    for (const kind of ['bomb_pot_vote', 'run_it_twice_vote'])
      if (Math.random() < 0.3) say(pick(players), { type: kind, accept: Math.random() < 0.95 })
    await clock.pass(pick([0, 100, 500, 3000]))
    // Taking the messages out of the list means that each is checked once and that the list
    // doesn't grow over 20,000 steps.
    for (const one of players) for (const message of one.heard.splice(0)) checkSecrets(message)
  }
  // Guards the loop below, which would pass without checking anything if play had got stuck early.
  expect(records.hands.length).toBeGreaterThan(500)
  for (const hand of records.hands) {
    // Hides the imported sum within this loop: it adds up one column over the players of the hand.
    const sum = (column: 'stack_start' | 'stack_end') =>
      hand.players.reduce((total, player) => total + (player[column] ?? 0), 0)
    // Chips leave a hand by the rake alone. If the stacks begin at 6000 and the rake is 40, they
    // must end at 5960 together.
    expect(sum('stack_end') + (hand.rake ?? 0)).toBe(sum('stack_start'))
    expect(replayRecord(hand)).toEqual(hand.players.map(({ stack_end }) => stack_end))
    checkReplay(readHand(hand))
  }
})

it('waits for an entrant whose line is cut, but hardly for one who has never turned up', async () => {
  const { table, clock, enter } = openTestTable({
    table_type: 'tournament',
    tournament: { id: 't', name: 'T', status: 'running', level: 1, timeBankPerLevel: 0, dealsAt: null },
    seats: [sit('late', 0), sit('there', 1)],
  })
  const there = enter('there')
  const { tell } = there
  // The player answers every turn of his own with a call, so that the timeouts come from the other
  // seat. The original tell runs first, or the message would be missing from what he has heard.
  there.tell = (message) => {
    tell(message)
    if (message.type === 'turn_changed' && message.currentPlayerSeat === 1)
      there.send({ type: 'action', actionType: 'call', turn: message.turn })
  }
  await clock.pass(12_000)
  // The one who has never entered runs out of time within these 12 seconds.
  expect(there.all('timeout')[0]).toMatchObject({ data: { playerId: 'late' } })
  const late = enter('late')
  await clock.pass(0)
  late.send({ type: 'sit_in' })
  // He goes without having closed the page, which counts as a cut line. Now 18 seconds, longer
  // than the wait before, must bring no new timeout.
  table.leave(late)
  const before = there.all('timeout').length
  await clock.pass(18_000)
  expect(there.all('timeout')).toHaveLength(before)
})

it.each([
  ['at his turn, and his seat is taken', true, true],
  ['at his turn', true, false],
  ['while another one thinks', false, false],
])('plays on without cards for anybody new when somebody is deleted %s', async (_, isTurn, isTaken) => {
  const { clock, seat, records, table, enter } = openTestTable()
  const players = await seat('a', 'b', 'c')
  await clock.pass(START)
  // Wakes the table with the number of seats in the records and gives it a second to act on it.
  const tend = async () => {
    table.wake(false, null, records.table.seats.length)
    await clock.pass(1000)
  }
  await tend()
  const acting = turnOf(players)
  const gone = isTurn ? acting : players.find((player) => player !== acting)
  const rest = players.filter((player) => player !== gone)
  records.table.seats = records.table.seats.filter(({ playerId }) => playerId !== gone?.playerId)
  const next = enter('d')
  if (isTaken) {
    // The newcomer takes the deleted player's place, so the number of seats can be three again
    // although the people have changed. The number alone then doesn't show that somebody is
    // missing.
    next.send({ type: 'join_table', seatNumber: gone?.state().mySeat ?? 0 })
    next.send({ type: 'action', actionType: 'fold' })
    await clock.pass(0)
    // The fold came from the right seat but from somebody who was dealt no cards, so it must not
    // be played for the one who is gone.
    expect(rest[0]?.all('player_action')).toEqual([])
  }
  await tend()
  for (const player of rest)
    expect(player.all('notice').at(-1)?.text).toMatch(/^Игрок .*удалён\. Раздача отменена/)
  await clock.pass(START)
  expect(rest[0]?.all('hand_started')).toHaveLength(2)
  // The second hand must wait for somebody who is really there and not for the deleted player.
  expect(turnOf([...rest, next])).toBeDefined()
})
