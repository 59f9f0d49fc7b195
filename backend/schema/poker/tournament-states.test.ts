/*
 * Leads whole tournaments through a test backend and checks that they go on, settle places and pay
 * out from many starting states. `open` creates and starts one and returns closures that share its
 * id and `inPlay`, the hands begun and not yet closed. A test deals, closes those hands, steers,
 * and then reads the tables back. Instead of waiting for levels, offers or outages, it moves
 * stored times and calls `tend`, which lets the database act on them. Tournaments may run side by
 * side in one database, so every `tend` goes through one shared chain.
 */
import { randomUUID } from 'node:crypto'
import { afterAll, expect, it } from 'vitest'
import { startTestBackend } from '../../server/testing.ts'

const { clients, database, close } = await startTestBackend()
const { admin, service } = clients
afterAll(close)

/**
 * `tend`, `deal` and `endHands` all name this one server, so a hand is closed by the server that
 * opened it. The outage test makes up ids of its own.
 */
const p_server_id = randomUUID()
let tended: PromiseLike<unknown> = Promise.resolve()
/** What is tended at the same moment is left out. */
const tend = () => {
  // Each call starts once the one before has settled, and the new tail is what the caller awaits.
  // Without the chain, two games in one `Promise.all` could tend at the same moment, and one of
  // them would go on with nothing done.
  tended = tended.then(() => service.rpc('tend_poker', { p_server_id, p_address: 'here:1', p_wanted: [] }))
  return tended
}

interface Dealt {
  /**
   * Null where no hand could begin; `deal` then leaves the table out of `inPlay`.
   */
  current_hand_id: string | null
  seats: { playerId: string; seat: number; stack: number }[]
}

/** The smallest stack first. */
const playing = (seats: Dealt['seats']) =>
  seats.filter(({ stack }) => stack).sort((one, other) => one.stack - other.stack)

/**
 * Price of the buy-in and of a rebuy alike, so whatever was paid into a tournament is ENTRY times
 * the number of entries and rebuys.
 */
const ENTRY = 100
const STACK = 1000

/** They sit at tables of four, and one more may come late. A break follows each level, and who is out may come back. */
async function open(entrants = 6, rules = {}) {
  // `rules` is spread last and so overrides any default, as `break_interval: 0` does where a test
  // wants levels without breaks. Levels last 600 seconds, which the checks for 10 minutes further
  // down rest on.
  const { data: id } = await admin.rpc('create_online_tournament', {
    p_tournament: {
      ...{
        name: 'Проверка',
        tournament_format: 'pko',
        buy_in: ENTRY,
        starting_chips: STACK,
        rebuy_enabled: true,
      },
      ...{
        rebuy_cost: ENTRY,
        max_players: 12,
        players_per_table: 4,
        break_interval: 1,
        late_registration_level: 2,
      },
      ...rules,
    },
    p_levels: [1, 2, 3, 4].map((level) => ({
      level,
      small_blind: level,
      big_blind: 2 * level,
      duration: 600,
    })),
  })
  const own = { p_tournament_id: id ?? '' }
  // The series runs from 0 to `entrants` inclusive, so it makes one player more than will enter:
  // seven for six entrants. The first of them becomes `late`.
  const { rows: people } = await database.run<{ id: string }>(
    `insert into players (name) select 'Игрок ' || n from generate_series(0, $1::int) as n returning id`,
    [entrants],
  )
  // 1000 diamonds cover ten payments of 100, so neither a late entry nor a rebuy fails for want of
  // money.
  await database.run(
    `insert into diamond_transactions (player_id, amount, transaction_type) select unnest($1::uuid[]), 1000, 'bonus'`,
    [people.map((player) => player.id)],
  )
  const [late = '', ...early] = people.map((player) => player.id)
  for (const p_player_id of early) await service.rpc('enter_online_tournament', { ...own, p_player_id })
  await admin.rpc('start_online_tournament_with_seating', own)
  // With no moment set to wait for, a test can deal as soon as `open` returns.
  await database.run('update online_poker_tournaments set deals_at = null where id = $1', [id])
  await tend()

  const inPlay: Dealt[] = []
  const read = async () =>
    (await database.run<{ status: string }>('select * from online_poker_tournaments where id = $1', [id]))
      .rows[0]
  // Gives null when the action was accepted and the reason when it was refused. If the request
  // itself fails there is no data and this is undefined, so a `toBeNull` check doesn't mistake
  // that for success.
  const steer = async (p_action: string) =>
    (await admin.rpc('steer_online_tournament', { ...own, p_action })).data?.error
  /** Wherever a hand may begin. */
  async function deal(most = 9) {
    // Tables with a hand in play are passed over, so `deal` may be called again at any time. The
    // order by name makes `deal(1)` pick the first free table.
    const { rows: tables } = await database.run<{ id: string }>(
      `select id from poker_tables where tournament_id = $1 and current_hand_id is null and closed_at is null
       order by name limit $2`,
      [id, most],
    )
    for (const { id: p_table_id } of tables) {
      const { data } = await service.rpc('open_poker_hand', { p_server_id, p_table_id })
      const dealt = data as unknown as Dealt
      if (dealt.current_hand_id) inPlay.push(dealt)
    }
  }
  /** The hands end, with nothing won, or with the first of the first table out. */
  async function endHands(isBust = false, shown_ms = 0) {
    // `splice(0)` empties the shared list before the first hand is closed. `table` is the position
    // in that list, so 0 is the hand that was dealt first.
    for (const [table, { current_hand_id, seats }] of inPlay.splice(0).entries()) {
      // `playing` sorts upwards, so the loser has the smallest stack and the winner, next in line,
      // can always match it. With two stacks of 1000 the pot is 2000, and they end with 0 and
      // 2000; the sum of chips stays the same.
      const [loser, winner] = isBust && !table ? playing(seats) : []
      const lost = loser?.stack ?? 0
      const { error } = await service.rpc('close_poker_hand', {
        p_server_id,
        p_hand_id: current_hand_id ?? '',
        p_result: {
          pot: lost * 2,
          shown_ms,
          actions: [],
          side_pots: loser && winner ? [{ seats: [loser.seat, winner.seat], winners: [winner.seat] }] : [],
          players: playing(seats).map((seat) => ({
            player_id: seat.playerId,
            seat_number: seat.seat,
            stack_start: seat.stack,
            bet_amount: 0,
            is_shown: false,
            is_folded: false,
            is_all_in: false,
            stack_end: seat.stack + (seat === winner ? lost : seat === loser ? -lost : 0),
          })),
        },
      })
      expect(error).toBeNull()
    }
  }
  return {
    id,
    read,
    steer,
    inPlay,
    deal,
    endHands,
    async endLevel() {
      // Taking an hour off `deals_at` ends any wait before the next deal; a null stays null. The
      // same update ends a break, so with a break after each level it takes two calls to get from
      // one level to the next.
      await database.run(
        `update online_poker_tournaments set level_end_at = now(), deals_at = deals_at - interval '1 hour'
         where id = $1`,
        [id],
      )
      await tend()
    },
    enterLate: () => service.rpc('late_register_tournament_player', { ...own, p_player_id: late }),
    /** Nobody may buy himself in again any more. */
    async endRebuys() {
      // Touches all entries of the tournament, so every open offer runs out together. The `tend`
      // after it is what acts on that.
      await database.run(
        `update online_poker_tournament_participants set rebuy_until = now() - interval '1 second'
         where tournament_id = $1`,
        [id],
      )
      await tend()
    },
  }
}

type Game = Awaited<ReturnType<typeof open>>

async function playOne(game: Game) {
  await game.deal()
  await game.endHands()
}
/**
 * Doesn't tend by itself: a test that needs the loss worked in calls `tend` afterwards.
 */
async function bust(game: Game) {
  await game.deal()
  await game.endHands(true)
}

/**
 * Steps run in order on a fresh tournament, and each key completes the title of its test. Six
 * entrants at tables of four make two tables, so `deal(1)` leaves the other one waiting.
 */
const STATES: Record<string, ((game: Game) => unknown)[]> = {
  'in the middle of its hands': [(game) => game.deal()],
  'waiting for somebody who may come back': [bust],
  'hand for hand, with all tables waiting': [(game) => game.steer('hand_for_hand'), playOne],
  'hand for hand, with one table playing': [(game) => game.steer('hand_for_hand'), (game) => game.deal(1)],
  'on a break': [(game) => game.endLevel()],
  'on a break in the middle of a hand': [(game) => game.deal(1), (game) => game.endLevel()],
  'on a break, hand for hand': [(game) => game.steer('hand_for_hand'), playOne, (game) => game.endLevel()],
  'paused on a break': [(game) => game.endLevel(), (game) => game.steer('pause')],
  'paused hand for hand': [(game) => game.steer('hand_for_hand'), playOne, (game) => game.steer('pause')],
}

/**
 * Every event is tried in every state: nine states and five events make 45 tournaments.
 */
const EVENTS: Record<string, (game: Game) => unknown> = {
  'the level ends': (game) => game.endLevel(),
  'the last who may come back is out': async (game) => {
    // A hand already in play is the one that ends here. If there is none and none can begin,
    // nobody goes out and just the offers are cut short.
    await bust(game)
    await game.endRebuys()
  },
  'somebody comes late': (game) => game.enterLate(),
  'it is paused': (game) => game.steer('pause'),
  'hands come apart': (game) => game.steer('hands_apart'),
  'it is ended': (game) => game.steer('end'),
}

/** Whoever leads the tournament does no more than its state asks for. */
async function goOn(game: Game) {
  await game.endHands()
  await tend()
  // The status is read anew after this, since a tournament that was paused on a break may be on
  // that break again and must still be led out of it.
  if ((await game.read())?.status === 'paused') await game.steer('resume')
  if ((await game.read())?.status === 'break') await game.endLevel()
  await game.deal()
  if (game.inPlay.length > 1) return
  // Hand for hand, one may still have had to play its own.
  await game.endHands()
  // Asks for the next round of hand for hand. The answer is ignored, because what counts is
  // whether every table has a hand afterwards.
  await game.steer('deal')
  await game.deal()
}

it.each(Object.entries(STATES))('goes on and ends right whatever happens %s', async (_, steps) => {
  const outcomes = Object.entries(EVENTS).map(async ([event, happen]) => {
    const game = await open()
    for (const step of steps) await step(game)
    await happen(game)
    const isEnded = event === 'it is ended'
    if (!isEnded) await goOn(game)
    // The rows have no columns; their number is compared with the hands in play, so a table left
    // without a hand shows up as false.
    const { rows: tables } = await database.run('select from app.tables_in_play($1)', [game.id])
    const isDealt = isEnded || game.inPlay.length === tables.length
    // Hands are still in play when the end is asked for. They have to be closed and tended before
    // the tournament can count as completed.
    if (!isEnded) await game.steer('end')
    await game.endHands()
    await tend()
    // `surplus` is what was paid out less what was paid in: six entries without a rebuy bring 600,
    // and prizes and bounties must add up to just that.
    const { rows } = await database.run(
      `select status, places, won - $2 * entries as surplus from online_poker_tournaments, lateral (
         select array_agg(finish_position order by finish_position) as places,
           sum(prize_amount + bounty_collected)::int as won, sum(1 + rebuys_count)::int as entries
         from online_poker_tournament_participants where tournament_id = $1) as paid
       where id = $1`,
      [game.id, ENTRY],
    )
    const places = rows[0]?.places as number[]
    // Postgres sorts nulls last, so an entry without a place would appear as the last one and fail
    // the comparison with the number of entries.
    return [event, isDealt, { ...rows[0], places: places.length }, places.at(-1)]
  })
  for (const [event, isDealt, outcome, last] of await Promise.all(outcomes)) {
    const places = event === 'somebody comes late' ? 7 : 6
    expect([event, isDealt, outcome, last]).toEqual([
      event,
      true,
      { status: 'completed', surplus: 0, places },
      places,
    ])
  }
  // The books aren't filtered by tournament, so this covers whatever else the database holds as
  // well.
  const { rows } = await database.run('select missing::int from app.poker_books')
  expect(rows).toEqual([{ missing: 0 }])
})

it('gives his place at once to whoever is out and says that he stays out', async () => {
  const game = await open()
  await bust(game)
  await tend()
  const read = async () => {
    const { rows } = await database.run<{
      player_id: string
      status: string
      finish_position: number | null
    }>(
      `select player_id, status, finish_position from online_poker_tournament_participants
       where tournament_id = $1 and busted_in is not null`,
      [game.id],
    )
    return rows[0]
  }
  const out = await read()
  const asked = { p_tournament_id: game.id ?? '', p_player_id: out?.player_id ?? '' }
  // The same request from this client must leave the entry as it is; from `service` it settles the
  // place, sixth of six.
  await clients.player.rpc('decline_online_tournament_rebuy', asked)
  expect(await read()).toMatchObject({ status: 'playing' })
  await service.rpc('decline_online_tournament_rebuy', asked)
  expect(await read()).toMatchObject({ status: 'eliminated', finish_position: 6 })
})

it('says why nobody can come late while somebody decides whether he comes back', async () => {
  // With two entrants, one bust leaves a single player with chips, so whether play goes on hangs
  // on the other's offer. The reason for refusing a latecomer has to change once that offer runs
  // out.
  const game = await open(2)
  await bust(game)
  await tend()
  const refusal = async () => (await game.enterLate()).data?.error
  expect(await refusal()).toContain('Выбывший решает о ребае')
  await game.endRebuys()
  expect(await refusal()).toBe('Поздняя регистрация закрыта')
})

it('tells nobody how a hand has ended before its players have seen the cards', async () => {
  const game = await open(2)
  const read = async () => {
    const { data: entries } = await clients.visitor
      .from('online_poker_tournament_participants')
      .select('player_id, chips, busted_in, rebuy_until')
      .eq('tournament_id', game.id ?? '')
      .order('chips')
    // Sorted by chips, the first is the loser once the result is out. Before that both show 1000,
    // either may come first, and no hand may be listed for him.
    const [{ player_id = '' } = {}] = entries ?? []
    const { data: hands } = await admin.rpc('get_poker_hands', { p_player_id: player_id })
    return { chips: entries?.map(({ chips }) => chips), out: entries?.[0]?.busted_in, hands }
  }
  await game.deal()
  // The end is shown for 60 seconds, so the `tend` that follows comes while the players are still
  // watching.
  await game.endHands(true, 60_000)
  await tend()
  expect(await read()).toEqual({ chips: [STACK, STACK], out: null, hands: [] })
  await database.run('update app.hand_ends set seen_at = now()')
  await tend()
  expect(await read()).toEqual({ chips: [0, 2 * STACK], out: expect.any(String), hands: [expect.anything()] })
})

it('pays for an early end what a calculation by hand says', async () => {
  const game = await open(10)
  // One player drops to 0, one rises to 2000 and eight keep 1000. Ten entries brought 1000, and
  // 400 + 8 × 75 + 0 gives out the same.
  await bust(game)
  await game.steer('end')
  const { rows } = await database.run<{ won: number }>(
    `select prize_amount + bounty_collected as won from online_poker_tournament_participants
     where tournament_id = $1 order by finish_position`,
    [game.id],
  )
  // Half of ten entries makes a pool of 500. The first wins 60 % of it, half a bounty, and what lies on his own head:
  // 300 + 25 + 75. Eight equal stacks share the second prize, 200 / 8, and keep their own bounty of 50.
  expect(rows.map(({ won }) => won)).toEqual([400, ...Array(8).fill(75), 0])
})

it('keeps playing hand for hand after a break, until one table is left: then it is the final one', async () => {
  const game = await open()
  const status = async () => (await game.read())?.status
  expect(await game.steer('hand_for_hand')).toBeNull()
  await playOne(game)
  await game.endLevel()
  expect(await status()).toBe('break')
  await game.endLevel()
  expect(await status()).toBe('hand_for_hand')
  await game.deal()
  expect(game.inPlay).toHaveLength(2)
  await game.endHands(true)
  // Both tables have played their round and no further one was asked for, so neither gets a hand.
  await game.deal()
  expect(game.inPlay).toHaveLength(0)

  // Nobody comes any more after the second level.
  await game.endLevel()
  // The first call ended level 2 and began its break; this one ends the break. Of six, one goes
  // for good with the next line and another after the following bust, which leaves four.
  await game.endLevel()
  await game.endRebuys()
  await bust(game)
  await game.endRebuys()
  // The four who are left fit at one table.
  await game.deal()
  await game.endHands()
  await tend()
  expect(await status()).toBe('final_table')
  await game.deal()
  expect(game.inPlay).toHaveLength(1)
  expect(await game.steer('hand_for_hand')).not.toBeNull()
})

/** Who sits where with chips, and whether a hand is played there. */
async function seated(game: Game) {
  // Whoever has lost everything is left out, even if he is still deciding about a rebuy.
  const { rows } = await database.run<{ player_id: string; name: string; is_dealt: boolean }>(
    `select player_id, name, current_hand_id is not null as is_dealt
     from poker_table_players join poker_tables as held on held.id = table_id
     where tournament_id = $1 and stack > 0`,
    [game.id],
  )
  return rows
}

const draw = (below: number) => Math.floor(Math.random() * below)

/** Ten seconds pass: some hands end, most of them with somebody out, and some who are out come back. */
async function playOn(game: Game) {
  // Takes one to three neighbouring hands from a random start, fewer near the end of the list.
  // With no hands, `draw(0)` is 0 and nothing is taken.
  const ended = game.inPlay.splice(draw(game.inPlay.length), 1 + draw(3))
  // `endHands` closes whatever is in `inPlay`, so the hands that go on are set aside and put back
  // later. Ending the others one by one makes each the first of its list, so each can put somebody
  // out, with a chance of two in three.
  const others = game.inPlay.splice(0)
  for (const hand of ended) {
    game.inPlay.push(hand)
    await game.endHands(draw(3) > 0)
  }
  game.inPlay.push(...others)
  const { rows } = await database.run<{ player_id: string }>(
    `update online_poker_tournament_participants
     set busted_at = busted_at - interval '10 seconds', rebuy_until = rebuy_until - interval '10 seconds'
     where tournament_id = $1 and busted_in is not null and status = 'playing' returning player_id`,
    [game.id],
  )
  await tend()
  // One in four asks to come back. The answer isn't checked, as the offer may have run out in the
  // `tend` just before.
  for (const { player_id } of rows)
    if (!draw(4))
      await service.rpc('process_online_tournament_rebuy', {
        p_tournament_id: game.id ?? '',
        p_player_id: player_id,
      })
}

it('sends nobody back and forth while others may come back, and leaves nobody without hands', async () => {
  const evenings = Array.from({ length: 2 }, async () => {
    const game = await open(20, { max_players: 20, players_per_table: 9, break_interval: 0 })
    const been = new Map<string, string[]>()
    const waits = new Map<string, number>()
    for (let step = 0; step < 16; step++) {
      await game.deal()
      const people = await seated(game)
      for (const { player_id, name, is_dealt } of people) {
        const tables = been.get(player_id) ?? []
        const left = tables.at(-1)
        // A name is added at every step, so this looks back four steps. After A, A, B a seat at A
        // counts as going back, which is allowed when nobody with chips sits at B any more.
        const isBack = name !== left && tables.slice(-4).includes(name)
        // A table that closes sends everybody somewhere.
        expect(isBack && people.some((other) => other.name === left)).toBe(false)
        been.set(player_id, [...tables, name])
        // Counts steps in a row without a hand: one is accepted, a second fails the test.
        waits.set(player_id, is_dealt ? 0 : (waits.get(player_id) ?? 0) + 1)
        expect(waits.get(player_id)).toBeLessThan(2)
      }
      if (step === 8) await game.enterLate()
      await playOn(game)
    }
  })
  await Promise.all(evenings)
})

it('gives a level its whole length, and no more, that was begun while no game server ran', async () => {
  const game = await open(6, { break_interval: 0 })
  await database.run(`update app.poker_tended set at = now() - interval '1 hour'`)
  // Two administrators press at once, and one level is begun.
  const seen = { p_tournament_id: game.id ?? '', p_seen: 1 }
  // Both presses say that they saw level 1. Whichever comes second finds level 2 begun and is
  // refused instead of skipping a level; the answers are sorted because either may win.
  const presses = [1, 2].map(() => admin.rpc('advance_online_tournament_level', seen))
  const answers = await Promise.all(presses)
  expect(answers.map(({ error }) => error?.message ?? '').sort()).toEqual(['', 'Уже идёт уровень 2'])
  await tend()
  // The hour without a server came before this level began, so it must not be added: 10 minutes
  // are left, not 70.
  const { rows } = await database.run<{ minutes: number }>(
    'select round(extract(epoch from level_end_at - now()) / 60)::int as minutes from online_poker_tournaments where id = $1',
    [game.id],
  )
  expect(rows).toEqual([{ minutes: 10 }])
})

it('takes an outage off the clocks once, however many game servers begin together after it', async () => {
  const game = await open()
  await database.run(`update app.poker_tended set at = now() - interval '10 minutes'`)
  await database.run(
    `update online_poker_tournaments set level_end_at = now() - interval '5 minutes' where id = $1`,
    [game.id],
  )
  // Each transaction stays open for a moment after tending, so the two overlap. The level ended 5
  // minutes ago and the outage took 10, which leaves 5; counted twice, it would leave 15.
  const begin = () =>
    database.transaction(async (run) => {
      await run(`select tend_poker($1, 'here:1', '{}')`, [randomUUID()])
      await run('select pg_sleep(0.3)')
    })
  await Promise.all([begin(), begin()])
  const { rows } = await database.run(
    'select round(extract(epoch from level_end_at - now()) / 60)::int as minutes from online_poker_tournaments where id = $1',
    [game.id],
  )
  expect(rows).toEqual([{ minutes: 5 }])
})

it('waits for an administrator when no game server ran for a day, then calls all back, and takes no time from anybody', async () => {
  const game = await open(6, { break_interval: 0 })
  await bust(game)
  await tend()
  // This and the updates below move the stored times back by the same day, so they keep their
  // distances from one another, as if everything had stood still.
  await database.run(`update app.poker_tended set at = at - interval '1 day'`)
  // The server that knew them to be there told nobody that it went.
  await database.run(`update poker_table_players set notes = '{"isHere": true}'`)
  await database.run(
    `update online_poker_tournaments
     set started_at = started_at - interval '1 day', level_end_at = level_end_at - interval '1 day' where id = $1`,
    [game.id],
  )
  await database.run(`update poker_hands set completed_at = completed_at - interval '1 day'`)
  await database.run(
    `update online_poker_tournament_participants
     set busted_at = busted_at - interval '1 day', rebuy_until = rebuy_until - interval '1 day' where tournament_id = $1`,
    [game.id],
  )
  await tend()
  expect((await game.read())?.status).toBe('paused')
  await game.deal()
  expect(game.inPlay).toHaveLength(0)
  expect(await game.steer('resume')).toBeNull()
  // The level is measured from the next deal, so the wait for the players costs none of its 10
  // minutes. All six are called, including the one who is out, and his offer must still have more
  // than 20 seconds to run.
  const { rows } = await database.run(
    `select round(extract(epoch from level_end_at - deals_at) / 60)::int as minutes, deals_at > now() as is_waiting,
       (select count(*)::int from online_poker_tournament_participants as entry
         where tournament_id = held.id and called_back_at is not null and not is_there(entry)) as called,
       (select count(*)::int from online_poker_tournament_participants
         where tournament_id = held.id and rebuy_until > now() + interval '20 seconds') as offers
     from online_poker_tournaments as held where id = $1`,
    [game.id],
  )
  expect(rows).toEqual([{ minutes: 10, is_waiting: true, called: 6, offers: 1 }])
})
