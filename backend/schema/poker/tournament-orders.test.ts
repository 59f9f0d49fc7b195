import { randomUUID } from 'node:crypto'
import fc from 'fast-check'
import { afterAll, expect, it } from 'vitest'
import type { Tables } from '../../../src/core/backend/database.types.ts'
import { sum } from '../../../src/core/sum.ts'
import { findEntryStep, isEntryOpen } from '../../../src/poker/tournaments/online-entry.ts'
import type { Run } from '../../server/database/database.ts'
import { openCopy } from '../../server/testing-database.ts'

const database = await openCopy()
afterAll(database.close)

const ENTRY = 100
const STACK = 1000
const TICKETS = 3
const LAST_REBUY_LEVEL = 1
const OFFER_SECONDS = 30

// What screens hear of a change takes longer than the change. `look` lets time pass and tells how the tournament stands.
await database.script(`
  do $$ declare
    one record;
  begin
    for one in select tgname, tgrelid::regclass as followed from pg_trigger where tgname like 'z\\_tell%' loop
      execute format('drop trigger %I on %s', one.tgname, one.followed);
    end loop;
  end $$;
  create function look(target uuid, server uuid, seconds interval) returns jsonb language plpgsql as $$ begin
    update online_poker_tournaments set
      level_end_at = level_end_at - seconds, deals_at = deals_at - seconds, paused_at = paused_at - seconds;
    update online_poker_tournament_participants set busted_at = busted_at - seconds, rebuy_until = rebuy_until - seconds;
    update poker_hands set created_at = created_at - seconds;
    update app.hand_ends set seen_at = seen_at - seconds;
    perform tend_poker(server, 'here', '{}');
    return (select jsonb_build_object(
      'record', to_jsonb(tournament),
      'missing', (select missing from app.poker_books),
      'tables', array(select id from poker_tables where tournament_id = target and closed_at is null order by name),
      'tickets', array(select finish_position from tournament_tickets order by finish_position),
      'entries', (
        select jsonb_agg(to_jsonb(entry) || jsonb_build_object(
          'gone_for', extract(epoch from now() - busted_at),
          'is_shown', exists (select from app.hand_ends where table_id = entry.table_id),
          'stacks', array(select stack from poker_table_players where player_id = entry.player_id)))
        from online_poker_tournament_participants as entry
        where tournament_id = target and status <> 'cancelled'))
      from online_poker_tournaments as tournament where id = target);
  end $$`)

interface Seat {
  playerId: string
  seat: number
  stack: number
}

interface Hand {
  id: string
  table: string
  level: number
  /** The hand itself, or the round that all tables play together. */
  dealt: string
  seats: Seat[]
}

interface Opened {
  current_hand_id: string | null
  seats: Seat[]
}

/** How a tournament stands, and what has to be remembered to judge it. */
interface Game {
  record: Tables<'online_poker_tournaments'>
  tables: string[]
  tickets: number[]
  /** Diamonds that lie nowhere. */
  missing: number
  entries: (Tables<'online_poker_tournament_participants'> & {
    gone_for: number
    /** The end of his last hand is still being shown. */
    is_shown: boolean
    stacks: number[]
  })[]
  /** Whatever has happened, in order. */
  steps: string[]
  server: string
  /** Seconds since the start, and those of them that weren't a pause. */
  time: number
  played: number
  hands: Hand[]
  /** Chips that an administrator has added, and those with which deleted players have changed the sum. */
  given: number
  isAnybodyDeleted: boolean
  late: string[]
  /** Who has gone, or may still come back: when, and with how much before the hand. */
  gone: Record<string, { at: number; dealt: string; stack: number }>
  /** Until when somebody may buy himself in again, in seconds of play. */
  offers: Record<string, number>
  /** Places that nobody can take from them any more. */
  told: Record<string, number>
}

type Step = (run: Run, game: Game, choice: number) => unknown

const pick = <T>(list: readonly T[], choice: number) => list[choice % list.length]

/** Of a procedure that gives a single value, this is `answer`. */
async function call<T>(run: Run, procedure: string, ...values: unknown[]) {
  const places = values.map((_, index) => `$${index + 1}`)
  const { rows } = await run<T>(`select * from ${procedure}(${places}) as answer`, values)
  return rows[0] as T
}

/** Wherever no hand is in play; hand for hand once all tables have played theirs. */
async function deal(run: Run, game: Game, most = 9) {
  const { is_hand_for_hand, current_level } = game.record
  const round = game.record.hand_round + Number(await steer('deal')(run, game, 0))
  const idle = game.tables.filter((table) => !game.hands.some((hand) => hand.table === table))
  for (const table of idle.slice(0, most)) {
    const { answer: opened } = await call<{ answer: Opened | null }>(
      run,
      'open_poker_hand',
      game.server,
      table,
    )
    // Nobody serves a table without players.
    if (!opened?.current_hand_id) continue
    const id = opened.current_hand_id
    const dealt = is_hand_for_hand ? `round ${round}` : id
    const seats = opened.seats.filter(({ stack }) => stack)
    game.hands.push({ id, table, level: Number(current_level), dealt, seats })
  }
}

/** Of those with cards, chance lets some lose everything to the largest stack. */
async function endHands(run: Run, game: Game, choice: number, most = 9) {
  for (const { id, level, dealt, seats } of game.hands.splice(0, most)) {
    const [winner, ...others] = seats.toSorted((one, other) => other.stack - one.stack)
    const losers = others.filter((_, index) => (choice >> index) & 1)
    const won = sum(losers.map(({ stack }) => stack))
    const shown = choice % 4
    const result = {
      pot: won,
      shown_ms: shown * 1000,
      actions: [],
      side_pots: [{ seats: [winner, ...losers].map((one) => one?.seat), winners: [winner?.seat] }],
      players: seats.map((one) => ({
        player_id: one.playerId,
        seat_number: one.seat,
        stack_start: one.stack,
        bet_amount: 0,
        is_shown: false,
        is_folded: false,
        is_all_in: false,
        stack_end: one === winner ? one.stack + won : losers.includes(one) ? 0 : one.stack,
      })),
    }
    await call(run, 'close_poker_hand', game.server, id, JSON.stringify(result))
    for (const { playerId, stack } of losers) {
      game.gone[playerId] = { at: game.time + shown, dealt, stack }
      if (level <= LAST_REBUY_LEVEL) game.offers[playerId] ??= game.played + OFFER_SECONDS
    }
  }
}

/** The server that dealt there is another one, or breaks it off. */
async function cutHands(run: Run, game: Game, tables: string[]) {
  game.hands = game.hands.filter(({ table }) => !tables.includes(table))
  await deal(run, { ...game, tables })
}

/** Nobody is there who deals, and time passes all the same. */
const restart: (minutes: number) => Step = (minutes) => async (run, game) => {
  const cut = game.hands.map(({ table }) => table)
  await run(`update poker_servers set seen_at = '2020-01-01'`)
  await run(`update app.poker_tended set at = now() - $1 * interval '1 minute'`, [minutes])
  game.server = randomUUID()
  const wasPaused = game.record.status === 'paused'
  const { answer } = await call<{ answer: Game }>(
    run,
    'look',
    game.record.id,
    game.server,
    `${minutes} minutes`,
  )
  game.time += minutes * 60
  // After so long an administrator has to say that play goes on.
  if (minutes > 60 && answer.record.status !== 'completed') expect(answer.record.status).toBe('paused')
  else if (!wasPaused && !answer.record.is_ending) expect(answer.record.status).not.toBe('paused')
  await cutHands(run, game, cut)
}

const steer: (action: string) => Step =
  (action) =>
  async (run, { record }) =>
    (await call<{ success: boolean }>(run, 'steer_online_tournament', record.id, action)).success

/** He plays on as if he had never lost everything. */
function forget({ gone, offers }: Game, player: string) {
  delete gone[player]
  delete offers[player]
}

async function pass(run: Run, game: Game, seconds: number) {
  const { answer } = await call<{ answer: Game }>(
    run,
    'look',
    game.record.id,
    game.server,
    `${seconds} seconds`,
  )
  Object.assign(game, answer)
  game.time += seconds
  if (game.record.status !== 'paused') game.played += seconds
}

const inPlay = ({ entries }: Game) => entries.filter(({ status }) => status === 'playing')

/** What may happen at any moment; false where it can't. Each is followed by a second of play. */
const STEPS: Record<string, Step> = {
  'hands begin': (run, game, choice) => deal(run, game, 1 + (choice % 3)),
  'hands end': (run, game, choice) => game.hands.length > 0 && endHands(run, game, choice, 1 + (choice % 3)),
  async 'hands of all tables'(run, game, choice) {
    await deal(run, game)
    return game.hands.length > 0 && endHands(run, game, choice)
  },
  async 'time passes'(run, game, choice) {
    await pass(run, game, choice % 40)
  },
  async 'the level ends'(run, { record }) {
    if (record.status === 'paused') return false
    await run('update online_poker_tournaments set level_end_at = now(), deals_at = now() where id = $1', [
      record.id,
    ])
  },
  'an administrator ends the level': (run, { record }) =>
    call(run, 'advance_online_tournament_level', record.id),
  'it is paused': steer('pause'),
  'it goes on': steer('resume'),
  'hand for hand': steer('hand_for_hand'),
  'tables apart': steer('hands_apart'),
  async 'somebody comes late'(run, game) {
    if (!game.late.length) return false
    const answer = await call<{ success: boolean }>(
      run,
      'late_register_tournament_player',
      game.record.id,
      game.late[0],
    )
    // What lobbies offer isn't refused.
    const rules = { ...game.record, entry_count: game.entries.length }
    if (findEntryStep(rules, null) === 'register late') expect(answer.success).toBe(true)
    if (answer.success) game.late.shift()
    return answer.success
  },
  async 'somebody buys himself in again'(run, game, choice) {
    const player = pick(
      Object.keys(game.offers).filter(
        (one) => Number(game.offers[one]) > game.played && Number(game.gone[one]?.at) <= game.time,
      ),
      choice,
    )
    if (!player) return false
    const { error } = await call<{ error: string | null }>(
      run,
      'process_online_tournament_rebuy',
      game.record.id,
      player,
    )
    expect(error).toBeNull()
    forget(game, player)
  },
  async 'somebody gets chips'(run, game, choice) {
    const idle = inPlay(game).filter(
      (one) =>
        !one.is_shown &&
        game.offers[one.player_id] !== 0 &&
        !game.hands.some(({ table }) => table === one.table_id),
    )
    const player = pick(idle, choice)?.player_id
    if (!player) return false
    await call(run, 'change_online_stack', game.record.id, player, 'add', 100)
    game.given += 100
    forget(game, player)
  },
  async 'somebody is deleted'(run, game, choice) {
    const entry = pick(
      game.entries.filter((one) => !one.is_shown),
      choice,
    )
    if (!entry || game.entries.length < 2) return false
    const { player_id: player, chips, rebuys_count, busted_in, busted_stack, finish_position } = entry
    await run('delete from players where id = $1', [player])
    if (
      game.hands.some(
        ({ table, seats }) => table === entry.table_id && seats.some((seat) => seat.playerId === player),
      )
    )
      await cutHands(run, game, [String(entry.table_id)])
    game.given += STACK * (1 + rebuys_count) - chips
    if (busted_in?.startsWith('by hand')) game.given -= Number(busted_stack)
    game.isAnybodyDeleted = true
    // Once he has his place, so have the others of his round, by when it was played.
    if (!finish_position) forget(game, player)
    delete game.told[player]
    for (const [other, place] of Object.entries(game.told))
      if (place > (finish_position ?? 0)) game.told[other] = place - 1
  },
  async 'somebody is put out'(run, game, choice) {
    const player = String(pick(inPlay(game), choice)?.player_id)
    if (choice % 2) await call(run, 'ban_poker_player', player, 'Сговор')
    else await call(run, 'eliminate_online_tournament_player', game.record.id, player)
    // From now on he gets no offer.
    game.offers[player] = 0
  },
  async 'somebody is moved'(run, game, choice) {
    const player = pick(inPlay(game), choice)?.player_id
    return call(run, 'move_online_player', game.record.id, player, pick(game.tables, choice), choice % 3)
  },
  'the game server restarts': restart(1),
  'the game server is away for a day': restart(24 * 60),
}

type Out = Game['gone'][string] & { since: number }

function check(game: Game) {
  const { entries, gone } = game
  const places = new Map<string, number>()
  for (const { player_id, finish_position } of entries)
    if (finish_position) places.set(player_id, finish_position)
  const free = entries.length - places.size
  expect([...places.values()].sort((one, other) => one - other)).toEqual(
    [...places].map((_, at) => free + at + 1),
  )

  // Who was put out goes when no hand is in play at his table, and his chips with him.
  const putOut = entries.filter(({ busted_in }) => busted_in?.startsWith('by hand'))
  for (const { player_id, busted_in, busted_stack, gone_for } of putOut)
    gone[player_id] ??= { at: game.time - gone_for, dealt: String(busted_in), stack: Number(busted_stack) }
  expect(game.missing).toBe(0)
  if (game.record.status === 'completed') {
    const prizes = entries.map(({ prize_amount, bounty_collected }) => prize_amount + bounty_collected)
    if (!game.isAnybodyDeleted)
      expect(sum(prizes)).toBe(sum(entries.map(({ rebuys_count }) => ENTRY * (1 + rebuys_count))))
    expect(game.tickets).toEqual(Array.from({ length: Math.min(TICKETS, entries.length) }, (_, at) => at + 1))
  } else {
    const sold = sum(entries.map(({ rebuys_count }) => STACK * (1 + rebuys_count)))
    const taken = sum(putOut.map(({ busted_stack }) => Number(busted_stack)))
    expect(sum(entries.map(({ chips }) => chips))).toBe(sold + game.given - taken)
    for (const { player_id, status, chips, is_shown, stacks } of entries) {
      if (!is_shown) expect(stacks).toEqual(status === 'playing' ? [chips] : [])
      if (Number(game.offers[player_id]) > game.played) expect(status).toBe('playing')
    }
  }

  // Who went out first has the lower place; of those who were dealt in together, who had less.
  const since = (dealt: string) =>
    Math.min(...Object.values(gone).flatMap((one) => (one.dealt === dealt ? one.at : [])))
  const order = [...places.keys()].flatMap((player) => {
    const last = gone[player]
    return last ? { place: Number(places.get(player)), ...last, since: since(last.dealt) } : []
  })
  const isBefore = (one: Out, other: Out) =>
    one.since < other.since || (one.dealt === other.dealt && one.stack < other.stack)
  const wrong = order.flatMap((one) =>
    order.flatMap((other) => (isBefore(one, other) && one.place < other.place ? [[one, other]] : [])),
  )
  expect(wrong).toEqual([])

  for (const [player, place] of places) {
    expect(place).toBe(game.told[player] ?? place)
    if (place <= TICKETS || !isEntryOpen(game.record)) game.told[player] = place
  }
}

async function open(run: Run, entrants: number): Promise<Game> {
  const { rows: people } = await run<{ id: string }>(
    `with made as (insert into players (name) select 'Игрок' from generate_series(1, $1::int) returning id),
       given as (insert into diamond_transactions (player_id, amount, transaction_type) select id, 10000, 'bonus' from made)
     select id from made`,
    [entrants + 6],
  )
  const players = people.map(({ id }) => id)
  const late = players.slice(entrants)
  const id = randomUUID()
  const settings = {
    id,
    name: 'Проверка',
    tournament_format: 'pko',
    buy_in: ENTRY,
    starting_chips: STACK,
    players_per_table: 3,
    tickets_for_top: TICKETS,
    late_registration_level: 3,
    break_interval: 2,
    rebuy_enabled: true,
    rebuy_cost: ENTRY,
    rebuy_chips: STACK,
    rebuy_end_level: LAST_REBUY_LEVEL,
  }
  const levels = [1, 2, 3, 4, 5, 6].map((level) => ({
    level,
    small_blind: level,
    big_blind: 2 * level,
    duration: 600,
  }))
  await call(run, 'create_online_tournament', JSON.stringify(settings), JSON.stringify(levels))
  // Those who come late had entered before, and taken it back.
  await run('select enter_online_tournament($1, id) from unnest($2::uuid[]) as id', [id, players])
  await run('select leave_online_tournament($1, id) from unnest($2::uuid[]) as id', [id, late])
  await call(run, 'start_online_tournament_with_seating', id)
  const game = {
    record: { id },
    steps: [],
    server: randomUUID(),
    time: 0,
    played: 0,
    hands: [],
    given: 0,
    isAnybodyDeleted: false,
    late,
    gone: {},
    offers: {},
    told: {},
  } as unknown as Game
  await pass(run, game, 15)
  // No two stacks are the same, and places of one round depend on them.
  for (const [at, { player_id }] of inPlay(game).entries()) {
    await call(run, 'change_online_stack', id, player_id, 'add', at)
    game.given += at
  }
  await steer('hand_for_hand')(run, game, 0)
  await pass(run, game, 0)
  return game
}

/** An administrator ends it, and all prizes are paid. */
async function end(run: Run, game: Game) {
  await steer('end')(run, game, 0)
  await endHands(run, game, 0)
  await pass(run, game, 5)
  expect(game.record.status).toBe('completed')
  check(game)
}

/** What the database answers to something that isn't possible now. */
const REFUSED = '42501'
const UNDO = new Error('All that was only tried')

/** Goes on from wherever the tournament has been, so that each order costs no more than its last step and its end. */
async function tryOrders(entrants: number, ways: { back: number; step: string; choice: number }[]) {
  const tried = database.transaction(async (run) => {
    const past = [await open(run, entrants)]
    await run('savepoint step_1')
    for (const { back, step, choice } of ways) {
      past.length = Math.max(1, past.length - back)
      await run(`rollback to step_${past.length}`)
      const game = structuredClone(past.at(-1)) as Game
      game.steps.push(`${step} (${choice})`)
      try {
        if ((await STEPS[step]?.(run, game, choice)) === false) continue
        await pass(run, game, 1)
        check(game)
        if (game.record.status !== 'completed') {
          past.push(game)
          await run(`savepoint step_${past.length}`)
          await end(run, structuredClone(game))
        }
      } catch (error) {
        if ((error as { code?: string }).code === REFUSED) continue
        throw new Error(`${entrants} entrants, then ${game.steps.join(', ')}: ${error}`, { cause: error })
      }
    }
    throw UNDO
  })
  await tried.catch((error) => {
    if (error !== UNDO) throw error
  })
}

// Lots are drawn in the database, too, so what was found once may be missed the next time.
it('keeps chips, places and prizes right in whatever order things happen', { retry: 0 }, async () => {
  const names = Object.keys(STEPS)
  const hands = names.filter((name) => name.includes('hands'))
  const way = fc.record({
    back: fc.oneof({ weight: 12, arbitrary: fc.constant(0) }, fc.nat(20)),
    step: fc.constantFrom(...names, ...hands, ...hands, ...hands),
    choice: fc.nat(255),
  })
  const ways = fc.array(way, { minLength: 200, maxLength: 200 })
  const orders = fc.asyncProperty(fc.integer({ min: 3, max: 9 }), ways, tryOrders)
  // Each on a connection of its own. What they find is told by the steps that led there.
  const seeds = [1, 2, 3, 4]
  await Promise.all(
    seeds.map(async (seed) => {
      const { errorInstance } = await fc.check(orders, { seed, numRuns: 4, endOnFailure: true })
      if (errorInstance) throw errorInstance
    }),
  )
})
