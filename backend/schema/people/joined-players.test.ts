import fc from 'fast-check'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { sum } from '../../../src/core/sum.ts'
import { openCopy, type TestDatabase } from '../../server/testing-database.ts'

/** How many people are joined in each way, from three players; thousands of them show what is rare. */
const PEOPLE = Number(process.env.JOINED_PEOPLE ?? 35)
const CLUBS = [0, 1, 2]

let database: TestDatabase
let clubs: string[]
/** A tournament in each club that has yet to begin. */
let coming: string[]

beforeAll(async () => {
  database = await openCopy()
  await database.hush()
  clubs = await Promise.all(CLUBS.map((club) => database.foundClub(`Клуб ${club}`)))
  coming = await Promise.all(
    clubs.map((club) =>
      database.insert(
        `insert into tournaments (clan_id, name, start_time, status, max_players) values ($1, 'Завтра', now(), 'registration', 0)`,
        [club],
      ),
    ),
  )
})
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

/** The highest first. */
const FAMILY = ['consigliere', 'underboss', 'capo', 'soldier', 'associate']
const STAFF = ['admin', 'vovivudu', 'member']

type Figure = 'rating' | 'games' | 'club rating' | 'club games'

interface Result {
  at: number
  club: number
  change: number
  /** The club's rating of both together by then. */
  before: number
  /** What counts it: figures that somebody set by hand leave out what was before. */
  counts: Set<Figure>
}

/** A player who may turn out to be the same person as another: what there has to be of him, told without the database. */
class Self {
  base = 100
  results: Result[] = []
  stated = new Map<number, { rating: number; games: number }>()
  joined = new Set<number>()
  /** Where he is by his own wish, and from where he has gone. */
  stays = new Set<number>()
  refused = new Set<number>()
  entered = new Set<number>()
  contacts = { phone: new Map<number, string>(), telegram_username: new Map<number, string>() }
  family = new Map<number, number>()
  staff = new Map<number, number>()
  /** What everybody has got. */
  gifts = { diamonds: new Map<string, number>(), credits: new Map<string, number>() }
  diamonds = 0
  credits = 0
  tickets = 0
  rank: string | null = null
  constructor(
    readonly id: string,
    readonly account: string | null,
  ) {}

  resultsIn = (club: number, figure: Figure) =>
    this.results.filter((result) => result.club === club && result.counts.has(figure))
  ratingIn = (club: number) =>
    (this.stated.get(club)?.rating ?? 100) +
    sum(this.resultsIn(club, 'club rating').map(({ change }) => change))
  gamesIn = (club: number) => (this.stated.get(club)?.games ?? 0) + this.resultsIn(club, 'club games').length
  leaveOut(figures: Figure[], club?: number) {
    for (const result of this.results)
      if (club === undefined || result.club === club)
        for (const figure of figures) result.counts.delete(figure)
  }
}

const call = (procedure: string, ...values: unknown[]) =>
  database.run(`select ${procedure}(${values.map((_, at) => `$${at + 1}`)})`, values)

async function join(self: Self, club: number) {
  await call('app.join_club', self.id, clubs[club])
  self.refused.delete(club)
  if (!self.account) return
  self.joined.add(club)
  self.stays.add(club)
}

/** What may happen to either of them. */
const EVENTS: ((self: Self, other: Self, club: number, number: number) => unknown)[] = [
  (self, _, club) => join(self, club),
  async function looksIn(self, _, club) {
    if (self.account) await ask(self.account, 'select ensure_club_membership($1, $2)', [self.id, clubs[club]])
  },
  async function leaves(self, _, club) {
    if (!self.account) return
    await ask(self.account, 'select leave_club($1)', [clubs[club]])
    for (const places of [self.stays, self.entered, self.staff, self.family]) places.delete(club)
    self.refused.add(club)
  },
  async function plays(self, other, club, number) {
    const change = number - 5
    const own = self.ratingIn(club)
    await database.run(
      `insert into game_results (player_id, clan_id, position, elo_before, elo_after, elo_change, created_at)
        values ($1, $2, 1, $3, $3::int + $4::int, $4, clock_timestamp())`,
      [self.id, clubs[club], own, change],
    )
    await call('app.recount_everywhere', clubs[club], [self.id])
    const counts = new Set<Figure>(['rating', 'games', 'club rating', 'club games'])
    self.results.push({
      at: performance.now(),
      club,
      change,
      before: own + other.ratingIn(club) - 100,
      counts,
    })
  },
  // Once: how it had been rated before, nobody knows later.
  async function isRatedByClub(self, _, club, number) {
    if (self.stated.has(club)) return
    await join(self, club)
    const [rating, games] = [50 + number * 9, number % 2 ? number : null]
    await call('set_club_rating', clubs[club], self.id, rating, games)
    self.leaveOut(games ? ['club rating', 'club games'] : ['club rating'], club)
    self.stated.set(club, { rating, games: games ?? 0 })
  },
  async function isRatedByAdministrator(self, _, __, number) {
    const isReset = number % 3 === 0
    self.base = isReset ? 100 : number * 10
    await (isReset ? call('reset_ratings', [self.id]) : call('update_player_rating_safe', self.id, self.base))
    self.leaveOut(isReset ? ['rating', 'games'] : ['rating'])
  },
  async function isGivenRank(self, _, __, number) {
    self.rank = number % 2 ? 'shark' : 'legend'
    await call('assign_player_rank_safe', self.id, self.rank)
  },
  async function isNotedByClub(self, _, club, number) {
    const kind = number % 2 ? 'phone' : 'telegram_username'
    const contact = `${number % 2 ? 7916000 : 'vera'}${1000 + number}`
    self.contacts[kind].set(club, contact)
    await database.run(
      `insert into club_contacts (player_id, clan_id, ${kind}) values ($1, $2, $3)
        on conflict (player_id, clan_id) do update set ${kind} = excluded.${kind}`,
      [self.id, clubs[club], contact],
    )
  },
  async function joinsFamily(self, _, club, number) {
    await join(self, club)
    self.family.set(club, number % FAMILY.length)
    await database.run('update clan_members set hierarchy_role = $3 where player_id = $1 and clan_id = $2', [
      self.id,
      clubs[club],
      FAMILY[number % FAMILY.length],
    ])
  },
  async function worksForClub(self, _, club, number) {
    if (self.staff.has(club)) return
    await join(self, club)
    self.staff.set(club, number % STAFF.length)
    await database.run('insert into club_staff (player_id, clan_id, role) values ($1, $2, $3)', [
      self.id,
      clubs[club],
      STAFF[number % STAFF.length],
    ])
  },
  async function getsWhatEverybodyGets(self, other, _, number) {
    const [kind, key] = [number % 2 ? 'diamonds' : 'credits', crypto.randomUUID()] as const
    // Credits may also be taken from everybody.
    const isTaken = number % 4 === 2 && number <= Math.min(self.credits, other.credits)
    const amount = isTaken ? -number : number + 1
    await (kind === 'diamonds'
      ? call('grant_diamond_bonus', amount, key)
      : call('change_player_credits', amount, null, key))
    for (const one of [self, other]) {
      one[kind] += amount
      one.gifts[kind].set(key, amount)
    }
  },
  async function movesCredits(self, _, __, number) {
    const amount = number % 2 ? number * 3 : -Math.min(self.credits, number * 3)
    await call('change_player_credits', amount, self.id)
    self.credits += amount
  },
  async function movesDiamonds(self, _, __, number) {
    const amount = number % 2 ? number * 3 : -Math.min(self.diamonds, number * 3)
    if (!amount) return
    await call('admin_diamond_transaction', self.id, amount, amount > 0 ? 'admin_add' : 'admin_remove')
    self.diamonds += amount
  },
  async function winsTicket(self) {
    await database.run('insert into tournament_tickets (player_id) values ($1)', [self.id])
    self.tickets++
  },
  async function enters(self, _, club) {
    await join(self, club)
    await call('register_tournament_safe', coming[club], self.id)
    self.entered.add(club)
  },
]

/** On behalf of an account that has just signed in. */
async function ask<T>(account: string | null, sql: string, values: unknown[] = []) {
  const session = await database.insert('insert into auth.sessions (user_id) values ($1)', [account])
  const caller = { role: 'authenticated', claims: { sub: account, session_id: session } } as const
  return (await database.transaction((run) => run<T>(sql, values), caller)).rows
}

let people = 0

async function signUp(email: string, proven = {}) {
  const account = await database.insert(
    `insert into auth.users (email, raw_app_meta_data, email_confirmed_at) values ($1, $2,
      case when $1 like '%.invalid' then now() end)`,
    [email, JSON.stringify(proven)],
  )
  const player = await database.insert(`insert into players (name, user_id) values ('Вера', $1)`, [account])
  return new Self(player, account)
}

const prove = (self: Self) =>
  database.run('update auth.users set email_confirmed_at = now() where id = $1', [self.account])

const note = async (email: string) =>
  new Self(
    await database.insert(`insert into players (name, email) values ('Вера (должна 500)', $1)`, [email]),
    null,
  )

async function sayYes(self: Self) {
  const others = await ask<{ id: string }>(
    self.account,
    'select id from find_other_selves() where obstacle is null',
  )
  for (const { id } of others) await ask(self.account, 'select join_noted_player($1)', [id])
}

type Way = (email: string) => Promise<[Self, Self, join: () => Promise<unknown>]>

const hasTwoAccounts: Way = async (email) => {
  const own = await signUp(email)
  const other = await signUp(`telegram_${people}@accounts.tavrello.invalid`, { telegram_id: `${people}` })
  const join = async () => {
    await prove(own)
    await database.run(
      `insert into club_contacts (clan_id, player_id, email) values ($1, $2, $3)
        on conflict (clan_id, player_id) do update set email = excluded.email`,
      [clubs[0], other.id, email],
    )
    const [answer] = await ask<{ code: string }>(own.account, 'select begin_joining() as code')
    await ask(other.account, 'select join_accounts($1)', [answer?.code])
  }
  return [own, other, join]
}

/** Who two players are at first, and what makes them one then. */
const WAYS: [name: string, Way][] = [
  [
    'proves the contact',
    async (email) => {
      const [own, noted] = [await signUp(email), await note(email)]
      return [own, noted, () => prove(own).then(() => sayYes(own))]
    },
  ],
  [
    'is asked, since the contact was taken',
    async (email) => {
      const own = await signUp(email)
      await prove(own)
      return [own, await note(email), () => sayYes(own)]
    },
  ],
  ['has two accounts', hasTwoAccounts],
]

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

/** Both as the one person who they are. */
function together(kept: Self, gone: Self, account: string): Self {
  const both = new Self(kept.id, account)
  // What is his own counts before what comes with the other one.
  const selves = [gone, kept]
  both.base = kept.base + gone.base - 100
  both.results = selves.flatMap(({ results }) => results).sort((one, other) => one.at - other.at)
  both.rank = kept.rank ?? gone.rank
  both.tickets = kept.tickets + gone.tickets
  for (const places of ['joined', 'stays', 'entered', 'refused'] as const)
    both[places] = new Set(selves.flatMap((self) => [...self[places]]))
  // Where he has come with one account, he hasn't left with the other.
  for (const club of both.stays) both.refused.delete(club)
  for (const kind of ['phone', 'telegram_username'] as const)
    both.contacts[kind] = new Map(selves.flatMap(({ contacts }) => [...contacts[kind]]))
  for (const roles of ['family', 'staff'] as const)
    for (const self of selves)
      for (const [club, role] of self[roles])
        both[roles].set(club, Math.min(role, both[roles].get(club) ?? role))
  for (const self of selves)
    for (const [club, { rating, games }] of self.stated) {
      const known = both.stated.get(club) ?? { rating: 100, games: 0 }
      both.stated.set(club, { rating: known.rating + rating - 100, games: known.games + games })
    }
  for (const kind of ['diamonds', 'credits'] as const) {
    // What everybody has got, one person has once, if he hasn't spent it.
    const doubled = [...gone.gifts[kind]].map(([key, amount]) => (kept.gifts[kind].has(key) ? amount : 0))
    both[kind] = Math.max(0, kept[kind] + gone[kind] - Math.max(0, sum(doubled)))
    both.gifts[kind] = new Map(selves.flatMap(({ gifts }) => [...gifts[kind]]))
  }
  return both
}

/** What has to be stored of him. */
function describe(self: Self) {
  const inClubs = <T>(find: (club: number) => T) => CLUBS.map(find)
  // Somebody with an account is rated over all clubs by those that he has joined.
  const joined = CLUBS.filter((club) => self.joined.has(club))
  const points = (club: number) => sum(self.resultsIn(club, 'rating').map(({ change }) => change))
  return {
    id: self.id,
    account: self.account,
    rank: self.rank,
    // No club takes away what others gave.
    rating: Math.max(0, self.base + sum(joined.map((club) => Math.max(0, points(club))))),
    games: sum(joined.map((club) => self.resultsIn(club, 'games').length)),
    players: 1,
    diamonds: self.diamonds,
    credits: self.credits,
    debts: 0,
    tickets: self.tickets,
    results: self.results.map(({ before, change }) => [before, before + change]),
    ratings_in_clubs: inClubs(self.ratingIn),
    games_in_clubs: inClubs(self.gamesIn),
    phones_in_clubs: inClubs((club) => self.contacts.phone.get(club) ?? null),
    names_in_clubs: inClubs((club) => self.contacts.telegram_username.get(club) ?? null),
    entered_in_clubs: inClubs((club) => self.entered.has(club)),
    refused_clubs: inClubs((club) => self.refused.has(club)),
    family_in_clubs: inClubs((club) => FAMILY[self.family.get(club) ?? -1] ?? null),
    staff_in_clubs: inClubs((club) => STAFF[self.staff.get(club) ?? -1] ?? null),
    recounted: 0,
    missing: 0,
  }
}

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
  expect(rows).toEqual([describe(both)])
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

it('joins what two accounts have played online: one of two entries is paid back, and a hand of both keeps two players', async () => {
  const [own, other, begin] = await hasTwoAccounts('online@mail.ru')
  const [coming, past] = await Promise.all(
    ['registration', 'finished'].map((status) =>
      database.insert(
        `insert into online_poker_tournaments (name, buy_in, status, finished_at) values ($1, 500, $1, now())`,
        [status],
      ),
    ),
  )
  for (const { id } of [own, other]) {
    await call('admin_diamond_transaction', id, 1000, 'admin_add')
    await call('enter_online_tournament', coming, id)
  }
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
  await database.run(`insert into poker_bans (player_id, reason) values ($1, 'Грубость')`, [own.id])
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
      entries: ['eliminated', 'registered'],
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

it('hands over what belongs to one club alone', async () => {
  const [shared, own] = [await note('shared@mail.ru'), await note('own@mail.ru')]
  for (const club of [0, 1]) for (const happens of EVENTS) await happens(shared, own, club, 7)
  await call('app.hand_over', own.id, shared.id, clubs[1])
  const places = ['clan_members', 'club_staff', 'club_contacts', 'club_ratings', 'game_results']
  const found = [
    ...places,
    '(tournament_registrations join tournaments on tournaments.id = tournament_id)',
  ].map((place) => `select player_id, clan_id from ${place} as found where player_id = any ($1)`)
  const { rows } = await database.run(
    `select player_id as player, clan_id as club, count(*)::int as places from (${found.join(' union all ')}) as found
      group by 1, 2`,
    [[own.id, shared.id]],
  )
  expect(new Set(rows)).toEqual(
    new Set([
      { player: shared.id, club: clubs[0], places: found.length },
      { player: own.id, club: clubs[1], places: found.length },
    ]),
  )
  const { rows: rated } = await database.run(
    'select elo_rating as rating, games_played as games from club_ratings where player_id = any ($1)',
    [[own.id, shared.id]],
  )
  expect(rated).toEqual(
    [0, 1].map((club) => ({ rating: shared.ratingIn(club), games: shared.gamesIn(club) })),
  )
})
