/*
 * Each test sets up a table or a practice room on a test clock, lets its time run on with pass,
 * and compares what the clients have heard with what should have happened. Players act by sending
 * messages, either at fixed moments or from a wrapped tell that answers as soon as a turn reaches
 * them. Who begins can vary, so several tests first bring the turn to the seat they need before
 * they check anything. Messages pile up in a list for each player, so a count or a last element
 * only means something at the moment it is read.
 */
import { randomInt } from 'node:crypto'
import { expect, it } from 'vitest'
import { type BotMessage, PRACTICE_PLAYER, type ServerMessage } from '../../src/poker/protocol.ts'
import { enterHousePlayer } from './house.ts'
import { createPractice } from './practice.ts'
import type { Client } from './table/floor.ts'
import { createTestClock, openTestTable, type TestPlayer } from './testing.ts'

it('tells a subscribed bot one hand in its own words', async () => {
  const { seat, clock } = openTestTable()
  const [bot, other] = await seat('bot', 'other')
  bot?.send({ type: 'subscribe' })
  await clock.pass(0)
  // After subscribing, the same list takes in messages in the bots' words, hence the cast. It is
  // emptied in place, because a new array would not be the one that goes on filling.
  const heard = bot?.heard as unknown as BotMessage[]
  heard.length = 0
  await clock.pass(3000)
  // Reads the list anew at each call, so the same function gives the turn before the raise and the
  // one after it.
  const turn = () => heard.findLast((message) => message.type === 'turn_update')?.data
  const isOwn = () => turn()?.currentPlayerSeat === 0
  if (!isOwn()) other?.send({ type: 'action', actionType: 'call' })
  await clock.pass(0)
  // Kept before the raise goes out. If the turn never came to seat 0 this is false, and the
  // comparison with an object below fails.
  const first = isOwn() && turn()
  // The first is too little and becomes the least that is possible; for the second it is too late.
  for (const amount of [1, 100]) bot?.send({ type: 'action', actionType: 'raise', amount })
  await clock.pass(0)
  other?.send({ type: 'action', actionType: 'fold' })
  await clock.pass(1000)

  const kinds = heard.map(({ type }) => type).filter((type) => type !== 'game_state')
  expect(kinds).toEqual(
    expect.arrayContaining(['hand_start', 'hole_cards', 'turn_update', 'error', 'hand_complete']),
  )
  // The bet of 20 is no higher than the big blind, so turnFor reports no raise. Once the 1 has
  // been pulled up to 40, it does.
  expect(first).toMatchObject({ currentBet: 20, phase: 'preflop', playersInHand: 2, isRaised: false })
  expect(turn()).toMatchObject({ currentPlayerSeat: 1, currentBet: 40, isRaised: true })
  expect(heard.findLast(({ type }) => type === 'hand_complete')).toMatchObject({
    data: { winners: [{ playerId: 'bot', playerName: 'bot' }] },
  })
})

/** Looks at every card and puts in no more than he has to. */
function callAlong(player: TestPlayer) {
  // The earlier tell is kept and still called first, so the player's own record of messages goes
  // on working and has the turn before the answer is sent.
  const { tell } = player
  player.tell = (message) => {
    tell(message)
    // Check is for a turn that costs nothing, call for one that costs something. Both name the
    // same turn, so the second can't count for a later one.
    if (message.type === 'turn_changed' && message.currentPlayerSeat === player.state().mySeat)
      for (const actionType of ['check', 'call'] as const)
        player.send({ type: 'action', actionType, turn: message.turn })
  }
}

it('holds nobody up while a bot is away, and deals it in again when it is back', async () => {
  const { table, clock, seat, enter } = openTestTable()
  const [bot, other] = await seat('bot', 'other')
  if (!bot || !other) return
  callAlong(other)
  table.leave(bot)
  await clock.pass(40_000)
  expect(other.all('player_sitting_out')[0]).toMatchObject({ data: { playerId: 'bot' } })
  // Counted just before the bot returns: the table has to deal exactly one more hand within the
  // next five seconds.
  const dealt = other.all('hand_started').length
  enter('bot').send({ type: 'subscribe' })
  await clock.pass(5000)
  expect(other.all('hand_started')).toHaveLength(dealt + 1)
})

it('waits for no bot that was moved while its line was cut, and tells it at its old table where it sits', async () => {
  const running = {
    id: 'cup',
    name: 'Турнир',
    status: 'running',
    level: 1,
    timeBankPerLevel: 0,
    dealsAt: null,
  }
  const { clock, records, enter } = openTestTable({ table_type: 'tournament', tournament: running })
  // Writes the seat straight into the stored table, without any client entering. That is how the
  // bot later gets a seat with no connection behind it.
  const sit = (playerId: string, seat: number) =>
    records.table.seats.push({
      ...{ playerId, name: playerId, avatarUrl: null, isBot: playerId === 'bot' },
      ...{ seat, stack: 1000, isOut: false, notes: {} },
    })
  const players = ['other', 'third'].map((playerId, seat) => {
    sit(playerId, seat)
    return enter(playerId)
  })
  players.forEach(callAlong)
  await clock.pass(5000)
  sit('bot', 2)
  await clock.pass(30_000)
  // The first timeout heard has to be the bot's, and no time bank may have been started on the way
  // there.
  expect(players[0]?.all('timeout')[0]).toMatchObject({ data: { playerId: 'bot' } })
  expect(players[0]?.all('time_bank_activated')).toEqual([])

  // From here on a search for a seat leads to seat 4 of another table, which is what the late
  // client has to be told on subscribing.
  records.findSeat = async () => ({ table_id: 'next', seat_number: 4, finish_position: null })
  const late = enter('moved')
  late.send({ type: 'subscribe' })
  await clock.pass(0)
  expect(late.all('player_moved')).toMatchObject([{ playerId: 'moved', newTableId: 'next', newSeat: 4 }])
})

it('lets a stranger practise until he leaves, and then nobody plays on', async () => {
  const clock = createTestClock()
  const practice = createPractice({ clock, draw: randomInt })
  const heard: ServerMessage[] = []
  const table = practice.find('203.0.113.7', 'phone')
  const visitor: Client = {
    playerId: PRACTICE_PLAYER,
    window: 'phone',
    attempt: 1,
    isAdmin: false,
    expiresAt: Number.POSITIVE_INFINITY,
    // Goes all in whenever it can, and otherwise calls. The later check for errors means that the
    // second of the two messages must not be answered with one either.
    tell(message) {
      heard.push(message)
      if (message.type === 'turn_changed' && message.currentPlayerSeat === 0)
        for (const actionType of ['allin', 'call'] as const)
          table?.hear(visitor, { type: 'action', actionType, turn: message.turn })
    },
    close: () => {},
  }
  table?.enter(visitor)
  await clock.pass(30 * 60_000)
  expect(heard.filter(({ type }) => type === 'hand_complete').length).toBeGreaterThan(30)
  expect(heard.filter(({ type }) => type === 'error' || type === 'timeout')).toEqual([])

  // First the message that he leaves, then the end of his connection. Two minutes later no work
  // may be waiting on the clock.
  table?.hear(visitor, { type: 'leave_table' })
  table?.leave(visitor)
  await clock.pass(120_000)
  expect(clock.isQuiet()).toBe(true)
})

it('brings a stranger back to his practice table before his old connection breaks, and nobody else', () => {
  const practice = createPractice({ clock: createTestClock(), draw: randomInt })
  const find = (window: string) => practice.find('203.0.113.7', window)
  const table = find('phone')
  const connect = (attempt: number): Client => ({
    playerId: PRACTICE_PLAYER,
    isAdmin: false,
    expiresAt: Number.POSITIVE_INFINITY,
    window: 'phone',
    attempt,
    tell() {},
    close() {},
  })
  // Two connections of the same window, told apart by their attempt. The second enters while the
  // first is still there.
  const [first, second] = [connect(1), connect(2)]
  table?.enter(first)
  expect(find('phone')).toBe(table)
  table?.enter(second)
  table?.leave(first)
  // The first connection's end must not free the table, since the second one holds it: another
  // window gets a different table. Only after the second has left does the laptop get this one.
  expect(find('laptop')).not.toBe(table)
  table?.leave(second)
  expect(find('laptop')).toBe(table)
})

it('leaves a house player to the administrator who plays for him, and takes him back', async () => {
  const { table, clock, seat, enter } = openTestTable()
  const [own, other] = await seat('own', 'other')
  if (own) table.leave(own)
  enterHousePlayer(table, { playerId: 'own' }, { clock, draw: randomInt })
  // Entering under the same player id displaces the house player, whose close turns him into an
  // onlooker without a player id.
  const outsider = enter('own')
  await clock.pass(3000)
  if (other?.state().currentPlayerSeat === 1) other.send({ type: 'action', actionType: 'call' })
  await clock.pass(0)
  // Nobody acts for seat 0 yet: the test sends nothing for the administrator, and the onlooker
  // doesn't decide.
  expect(other?.state().currentPlayerSeat).toBe(0)
  table.leave(outsider)
  await clock.pass(10_000)
  expect(other?.all('player_action').at(-1)).toMatchObject({ playerId: 'own' })
})

it('goes along with the people at its table where all have to agree', async () => {
  const { table, clock, seat } = openTestTable({ bomb_pot_enabled: true, bomb_pot_interval: 0 })
  const [own, other] = await seat('own', 'other')
  if (own) table.leave(own)
  enterHousePlayer(table, { playerId: 'own' }, { clock, draw: randomInt })
  await clock.pass(3000)
  // The house player's own code sends no vote, so this single yes has to be enough to trigger the
  // bomb pot.
  other?.send({ type: 'bomb_pot_vote', accept: true })
  await clock.pass(0)
  expect(other?.all('bomb_pot_triggered')).toHaveLength(1)
})
