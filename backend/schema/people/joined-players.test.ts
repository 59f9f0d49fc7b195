import fc from 'fast-check'
import { afterAll, expect, it } from 'vitest'
import {
  call,
  clubs,
  coming,
  database,
  EVENTS,
  hasTwoAccounts,
  note,
  prove,
  sayYes,
  signUp,
  WAYS,
} from './lives.ts'
import { CLUBS, type Self, storedOf, together } from './selves.ts'

/** How many people are joined in each way, from three players; thousands of them show what is rare. */
const PEOPLE = Number(process.env.JOINED_PEOPLE ?? 35)

afterAll(() => database.close())

it('hands over whatever refers to a player', async () => {
  const { rows } = await database.run(`
    select relname as place, attname as name from pg_constraint join pg_class on pg_class.oid = conrelid
      join pg_attribute on attrelid = conrelid and attnum = conkey[1]
    where confrelid = 'players'::regclass and contype = 'f' and not exists (
      select from pg_proc where proname ~ '^(hand_over|join_players|bars_joining)' and prosrc ~ (case attname
        when 'player_id' then '\\m' || relname || '\\M' else '\\m' || relname || '\\M[^;]*\\m' || attname || '\\M' end))`)
  expect(rows, 'Each needs a function like `app.hand_over_memberships`, called in `app.hand_over`').toEqual(
    [],
  )
})

/** What is stored of who they are now; `…_in_clubs` in the order of the clubs. */
const LOOK = `
  select player.id, user_id as account, manual_rank as rank, elo_rating as rating, games_played as games, there.*,
    (select count(*)::int from players where id = any ($1)) as players,
    (select coalesce(sum(balance), 0)::int from diamond_wallets where player_id = player.id) as diamonds,
    (select coalesce(sum(balance), 0)::int from player_balances where player_id = player.id) as credits,
    (select count(*)::int from credit_movements where player_id = player.id and balance_after < 0) as debts,
    (select count(*)::int from tournament_tickets where player_id = player.id) as tickets,
    array(select array[elo_before, elo_after] from game_results where player_id = player.id order by created_at) as results,
    app.recount_players(array[player.id]) + (
      select coalesce(sum(app.recount_club_players(clan_id, array[player.id])), 0)::int
      from club_ratings where player_id = player.id) as recounted,
    (select missing::int from app.poker_books) as missing
  from players as player cross join lateral (
    select array_agg(coalesce(rating.elo_rating, 100) order by nth) as ratings_in_clubs,
      array_agg(coalesce(rating.games_played, 0) order by nth) as games_in_clubs,
      array_agg(phone order by nth) as phones_in_clubs, array_agg(telegram_username order by nth) as names_in_clubs,
      array_agg(case when hierarchy_role <> 'member' then hierarchy_role end order by nth) as family_in_clubs,
      array_agg(staff.role order by nth) as staff_in_clubs, array_agg(entry.id is not null order by nth) as entered_in_clubs,
      array_agg(refused.clan_id is not null order by nth) as refused_clubs
    from unnest($2::uuid[], $3::uuid[]) with ordinality as club (id, evening, nth)
      left join club_ratings as rating on (rating.clan_id, rating.player_id) = (club.id, player.id)
      left join clan_members as member on (member.clan_id, member.player_id) = (club.id, player.id)
      left join app.refused_clubs as refused on (refused.clan_id, refused.player_id) = (club.id, player.id)
      left join club_staff as staff on (staff.clan_id, staff.player_id) = (club.id, player.id) and is_active
      left join club_contacts as card on (card.clan_id, card.player_id) = (club.id, player.id)
      left join tournament_registrations as entry on (tournament_id, entry.player_id) = (evening, player.id)
  ) as there
  where player.id = app.present_player($1[1]) and player.id = app.present_player($1[2])`

let people = 0

const history = fc.array(
  fc.tuple(fc.constantFrom(...EVENTS), fc.boolean(), fc.constantFrom(...CLUBS), fc.nat(99)),
  { maxLength: 25, size: 'max' },
)
type History = [(typeof EVENTS)[number], isOther: boolean, club: number, number: number][]

async function live(events: History, one: Self, other: Self) {
  for (const [happens, isOther, club, number] of events)
    await (isOther ? happens(other, one, club, number) : happens(one, other, club, number))
}

/** Looks at who two players have become. */
async function expectTogether(one: Self, other: Self) {
  const { rows } = await database.run<{ id: string; account: string }>(LOOK, [
    [one.id, other.id],
    clubs,
    coming,
  ])
  const [{ id, account } = { id: '', account: '' }] = rows
  const both = id === other.id ? together(other, one, account) : together(one, other, account)
  expect(rows).toEqual([storedOf(both)])
  return both
}

it.each(WAYS)(
  'loses, doubles and miscounts nothing when somebody %s, and is noted again later',
  async (_, begin) => {
    const lives = async (before: History, after: History) => {
      const email = `vera${++people}@mail.ru`
      const [one, other, join] = await begin(email)
      await live(before, one, other)
      await join()
      const both = await expectTogether(one, other)
      const noted = await note(email)
      await live(after, both, noted)
      await sayYes(both)
      await database.run('delete from players where id = $1', [(await expectTogether(both, noted)).id])
    }
    await fc.assert(fc.asyncProperty(history, history, lives), { seed: 1, numRuns: PEOPLE })
  },
)

it('does for who somebody is now what was meant for him before', async () => {
  const email = 'zhenya@mail.ru'
  const own = await signUp(email)
  const noted = await note(email)
  const others = ['Олег', 'Мария', 'Анна', 'Пётр'].map((name) =>
    database.insert('insert into players (name) values ($1)', [name]),
  )
  const [oleg = '', maria = '', anna = '', pyotr = ''] = await Promise.all(others)
  const evening = await database.insert(
    `insert into tournaments (clan_id, name, start_time, status, tournament_format)
      values ($1, 'Вечер', now(), 'running', 'knockout')`,
    [clubs[0]],
  )
  await database.run(
    `insert into tournament_registrations (tournament_id, player_id, status, chips)
      select $1, player, 'playing', 1000 from unnest($2::uuid[]) as player`,
    [evening, [noted.id, oleg, maria, anna, pyotr]],
  )
  const { rows: entries } = await database.run<{ id: string }>(
    'select id from tournament_registrations where tournament_id = $1 and player_id = $2',
    [evening, noted.id],
  )
  await call('remove_entries', evening, [entries[0]?.id])
  await prove(own)
  await call('return_entries', evening, [entries[0]?.id])

  // A phone has had no connection since before that.
  const gone = [
    { p_player_id: oleg, p_knocker_id: noted.id },
    { p_player_id: noted.id, p_knocker_id: anna },
    { p_player_id: maria, p_knocker_id: anna },
  ].map((payload, minute) => ({
    id: crypto.randomUUID(),
    action: 'eliminate_player',
    payload: {
      ...payload,
      p_tournament_id: evening,
      p_gone_at: new Date(Date.now() - (9 - minute) * 60_000),
    },
  }))
  const { rows: refused } = await database.run('select code, message from send_waiting_changes($1)', [
    JSON.stringify(gone),
  ])
  expect(refused).toEqual(gone.map(() => ({ code: null, message: null })))
  const { rows: places } = await database.run(
    `select player_id as player, final_position as place from tournament_registrations
      where tournament_id = $1 and final_position is not null order by place`,
    [evening],
  )
  expect(places).toEqual([
    { player: maria, place: 3 },
    { player: own.id, place: 4 },
    { player: oleg, place: 5 },
  ])

  const last = await signUp('zhenya@club.ru')
  await call('app.join_players', last.id, own.id, own.account)
  const { rows: present } = await database.run('select get_present_player($1) as id', [noted.id])
  expect(present).toEqual([{ id: last.id }])
})

it('joins what two accounts have played online: one of two entries is paid back, as is what a ban lasts for, and a hand of both keeps two players', async () => {
  const [own, other, begin] = await hasTwoAccounts('online@mail.ru')
  const [soon, later, past] = await Promise.all(
    [
      ['registration', 1],
      ['registration', 3],
      ['finished', 0],
    ].map((values) =>
      database.insert(
        `insert into online_poker_tournaments (name, buy_in, status, finished_at, scheduled_start_at)
          values ($1, 500, $1, now(), now() + $2 * interval '1 hour')`,
        values,
      ),
    ),
  )
  for (const { id } of [own, other]) {
    await call('admin_diamond_transaction', id, 1000, 'admin_add')
    await call('enter_online_tournament', later, id)
  }
  await call('enter_online_tournament', soon, other.id)
  await database.run(
    `insert into online_poker_tournament_participants (tournament_id, player_id, status, finish_position, prize_amount)
      values ($1, $2, 'eliminated', 1, 100)`,
    [past, own.id],
  )
  for (const sitting of [[own], [own, other]])
    await database.run(
      `with hand as (insert into poker_hands default values returning id)
        insert into poker_hand_players (hand_id, player_id, seat_number, stack_start)
        select hand.id, player, seat, 100 from hand, unnest($1::uuid[]) with ordinality as sitting (player, seat)`,
      [sitting.map(({ id }) => id)],
    )
  await database.run(
    `insert into poker_bans (player_id, reason, expires_at) values ($1, 'Грубость', now() + interval '2 hours')`,
    [own.id],
  )
  await begin()
  const { rows } = await database.run(
    `select elo_rating as rating, balance::int as diamonds, missing::int,
        array(select status from online_poker_tournament_participants where player_id = player.id order by 1) as entries,
        (select count(*)::int from poker_hand_players where player_id = player.id) as hands,
        (select count(*)::int from poker_hand_players) as seats,
        exists (select from poker_bans where player_id = player.id) as is_banned
      from players as player join diamond_wallets on player_id = player.id cross join app.poker_books where player.id = $1`,
    [other.id],
  )
  expect(rows).toEqual([
    {
      rating: 102,
      diamonds: 1500,
      missing: 0,
      entries: ['cancelled', 'eliminated', 'registered'],
      hands: 2,
      seats: 3,
      is_banned: true,
    },
  ])
})

it('leaves each payment its one receipt', async () => {
  const [own, other, begin] = await hasTwoAccounts('payer@mail.ru')
  await database.run(
    `insert into cms_integrations (integration_name, integration_type, is_active) values ('orange_data', 'fiscal', true)`,
  )
  for (const { id } of [own, other])
    await database.run(
      `insert into diamond_transactions (player_id, amount, transaction_type) values ($1, 500, 'purchase')`,
      [id],
    )
  await begin()
  const { rows } = await database.run(
    `select payment.player_id as player, payment.amount::int, total_purchased::int as purchased, balance::int
      from fiscal_receipts left join diamond_transactions as payment on payment.id = payment_id
        left join diamond_wallets as wallet on wallet.id = wallet_id`,
  )
  const receipt = { player: other.id, amount: 500, purchased: 1000, balance: 1000 }
  expect(rows).toEqual([receipt, receipt])
})
