/*
 * Opens one database copy with its clubs when the module loads and offers what is needed to lead
 * two players through it: events that may happen to them, and ways to become one person. An event
 * changes the database and, where something should come of it, writes the same outcome into the
 * `Self` by plain arithmetic, so both halves of an event have to be changed together. Clubs are
 * passed around as indexes, and `number` picks the variant and the amounts of an event. A way
 * first makes two selves and hands back a function that joins them, which leaves room for events
 * in between.
 */
import { openCopy } from '../../server/testing-database.ts'
import { CLUBS, FAMILY, type Figure, Self, STAFF } from './selves.ts'

export const database = await openCopy()
await database.hush()
/**
 * `Promise.all` keeps the order of its input, so one index means the same club in `CLUBS`, `clubs`
 * and `coming`. The events count on that.
 */
export const clubs = await Promise.all(CLUBS.map((club) => database.foundClub(`Клуб ${club}`)))
/** A tournament in each club that has yet to begin. */
export const coming = await Promise.all(
  clubs.map((club) =>
    database.insert(
      `insert into tournaments (clan_id, name, start_time, status, max_players) values ($1, 'Завтра', now(), 'registration', 0)`,
      [club],
    ),
  ),
)

/**
 * Builds one placeholder for each value: two values give `select name($1,$2)`, as an array put
 * into a template is joined by commas. The procedure name goes into the SQL as text, so it has to
 * be a literal from the code, never a value.
 */
export const call = (procedure: string, ...values: unknown[]) =>
  database.run(`select ${procedure}(${values.map((_, at) => `$${at + 1}`)})`, values)

/**
 * Lifts an earlier refusal of the club for whoever joins, but notes `joined` and `stays` for those
 * with an account alone. The events that need a membership row call this first.
 */
async function join(self: Self, club: number) {
  await call('app.join_club', self.id, clubs[club])
  self.refused.delete(club)
  if (!self.account) return
  self.joined.add(club)
  self.stays.add(club)
}

/** What may happen to either of them. */
export const EVENTS: ((self: Self, other: Self, club: number, number: number) => unknown)[] = [
  (self, _, club) => join(self, club),
  async function looksIn(self, _, club) {
    // Nothing is written into the `Self` here: a visit is expected to change none of the facts it
    // keeps, even after the club was left.
    if (self.account) await ask(self.account, 'select ensure_club_membership($1, $2)', [self.id, clubs[club]])
  },
  async function leaves(self, _, club) {
    // Leaving is done by the account itself, so somebody merely noted cannot do it.
    if (!self.account) return
    await ask(self.account, 'select leave_club($1)', [clubs[club]])
    // Leaving ends the stay, the entry, the job and the family rank, while `joined`, results,
    // contacts and stated ratings remain.
    for (const places of [self.stays, self.entered, self.staff, self.family]) places.delete(club)
    self.refused.add(club)
  },
  async function plays(self, other, club, number) {
    // Small numbers lose and larger ones win: 2 gives -3, 5 gives 0 and 8 gives 3.
    const change = number - 5
    const own = self.ratingIn(club)
    // `clock_timestamp()` moves on within a transaction, unlike `now()`. The casts tell Postgres
    // the types of the two parameters it has to add.
    await database.run(
      `insert into game_results (player_id, clan_id, position, elo_before, elo_after, elo_change, created_at)
        values ($1, $2, 1, $3, $3::int + $4::int, $4, clock_timestamp())`,
      [self.id, clubs[club], own, change],
    )
    await call('app.recount_everywhere', clubs[club], [self.id])
    const counts = new Set<Figure>(['rating', 'games', 'club rating', 'club games'])
    // `before` is the rating the two would have had as one person: both ratings added, with the
    // 100 they share counted once. With 130 and 90 it is 120. `counts` is a new set for each
    // result, so leaving a figure out of one result does not touch the others.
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
    // 3 gives a rating of 77 with 3 games, 4 gives 86 with the games unknown. Known games are odd
    // and so never 0, which lets the truth test below stand for "known".
    const [rating, games] = [50 + number * 9, number % 2 ? number : null]
    await call('set_club_rating', clubs[club], self.id, rating, games)
    // Without a number of games only the rating is left out, so earlier games in the club go on
    // counting, and 0 is noted as the stated number.
    self.leaveOut(games ? ['club rating', 'club games'] : ['club rating'], club)
    self.stated.set(club, { rating, games: games ?? 0 })
  },
  async function isRatedByAdministrator(self, _, __, number) {
    // 0, 3, 6 and so on reset to 100, and the games go as well. Other numbers set ten times
    // themselves, 4 giving 40. As 0 is a reset, the base never becomes 0.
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
    // `kind` is both the column name in the SQL below and the key in `contacts`, so it must stay
    // one of these two literals.
    const kind = number % 2 ? 'phone' : 'telegram_username'
    // 3 gives the phone 79160001003, and 4 gives the name vera1004.
    const contact = `${number % 2 ? 7916000 : 'vera'}${1000 + number}`
    self.contacts[kind].set(club, contact)
    // A second note of the same kind replaces the first, and the contact of the other kind stays
    // as it was.
    await database.run(
      `insert into club_contacts (player_id, clan_id, ${kind}) values ($1, $2, $3)
        on conflict (player_id, clan_id) do update set ${kind} = excluded.${kind}`,
      [self.id, clubs[club], contact],
    )
  },
  async function joinsFamily(self, _, club, number) {
    // The update below changes an existing membership and would silently do nothing without one.
    await join(self, club)
    self.family.set(club, number % FAMILY.length)
    await database.run('update clan_members set hierarchy_role = $3 where player_id = $1 and clan_id = $2', [
      self.id,
      clubs[club],
      FAMILY[number % FAMILY.length],
    ])
  },
  async function worksForClub(self, _, club, number) {
    // The first job in a club stays until the person leaves it, since `leaves` clears `staff`.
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
    // With at least 2 credits each, 2 takes 2 from both; if either has less, it gives 3 instead.
    // Checking the poorer one keeps both balances from falling below 0. Adding 1 makes 0 a gift
    // too.
    const amount = isTaken ? -number : number + 1
    await (kind === 'diamonds'
      ? call('grant_diamond_bonus', amount, key)
      : call('change_player_credits', amount, null, key))
    // Both keep the gift under the same key, so it can be recognised as one gift given twice when
    // the two become one person.
    for (const one of [self, other]) {
      one[kind] += amount
      one.gifts[kind].set(key, amount)
    }
  },
  async function movesCredits(self, _, __, number) {
    // Odd numbers add and even ones take, at most what is there: 3 adds 9, while 4 takes 5 from
    // somebody who has 5.
    const amount = number % 2 ? number * 3 : -Math.min(self.credits, number * 3)
    await call('change_player_credits', amount, self.id)
    self.credits += amount
  },
  async function movesDiamonds(self, _, __, number) {
    const amount = number % 2 ? number * 3 : -Math.min(self.diamonds, number * 3)
    // Taking from an empty balance comes to nothing, and then no transaction is made.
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
  // Each call inserts a session of its own and names it in the claims, so the statement runs under
  // the rights of `authenticated` and not those of the test's own connection.
  const session = await database.insert('insert into auth.sessions (user_id) values ($1)', [account])
  const caller = { role: 'authenticated', claims: { sub: account, session_id: session } } as const
  return (await database.transaction((run) => run<T>(sql, values), caller)).rows
}

/**
 * An address ending in `.invalid` counts as confirmed at once; any other waits for `prove`.
 * `proven` ends up in the account's app metadata.
 */
export async function signUp(email: string, proven = {}) {
  const account = await database.insert(
    `insert into auth.users (email, raw_app_meta_data, email_confirmed_at) values ($1, $2,
      case when $1 like '%.invalid' then now() end)`,
    [email, JSON.stringify(proven)],
  )
  const player = await database.insert(`insert into players (name, user_id) values ('Вера', $1)`, [account])
  return new Self(player, account)
}

export const prove = (self: Self) =>
  database.run('update auth.users set email_confirmed_at = now() where id = $1', [self.account])

/**
 * A player with a contact but no account, as a club would write one down. The different name
 * leaves the address as what the two have in common.
 */
export const note = async (email: string) =>
  new Self(
    await database.insert(`insert into players (name, email) values ('Вера (должна 500)', $1)`, [email]),
    null,
  )

/**
 * Reads once whom the account may take over, leaving out those with an obstacle, and then joins
 * them one after another, each under a new session.
 */
export async function sayYes(self: Self) {
  const others = await ask<{ id: string }>(
    self.account,
    'select id from find_other_selves() where obstacle is null',
  )
  for (const { id } of others) await ask(self.account, 'select join_noted_player($1)', [id])
}

type Way = (email: string) => Promise<[Self, Self, join: () => Promise<unknown>]>

/**
 * Gives each second account an id of its own, so that the way can be used repeatedly in one
 * database.
 */
let telegrams = 0

export const hasTwoAccounts: Way = async (email) => {
  const own = await signUp(email)
  const telegram_id = String(++telegrams)
  // This address is confirmed from the start because of its ending, whereas the first account's is
  // not yet.
  const other = await signUp(`telegram_${telegram_id}@accounts.tavrello.invalid`, { telegram_id })
  const join = async () => {
    // All of this waits until the caller joins the two: proving earlier would change what they are
    // while still apart. The first club then notes the other player under the first one's address.
    await prove(own)
    await database.run(
      `insert into club_contacts (clan_id, player_id, email) values ($1, $2, $3)
        on conflict (clan_id, player_id) do update set email = excluded.email`,
      [clubs[0], other.id, email],
    )
    // The code is asked for by one account and handed in by the other, so each of them has taken
    // part.
    const [answer] = await ask<{ code: string }>(own.account, 'select begin_joining() as code')
    await ask(other.account, 'select join_accounts($1)', [answer?.code])
  }
  return [own, other, join]
}

/** Who two players are at first, and what makes them one then. */
export const WAYS: [name: string, Way][] = [
  [
    'proves the contact',
    async (email) => {
      // The note is there before the address is proven, and the proof comes only with the joining.
      const [own, noted] = [await signUp(email), await note(email)]
      return [own, noted, () => prove(own).then(() => sayYes(own))]
    },
  ],
  [
    'is asked, since the contact was taken',
    async (email) => {
      // Here the address is proven before anybody is noted under it, so saying yes is the one step
      // left.
      const own = await signUp(email)
      await prove(own)
      return [own, await note(email), () => sayYes(own)]
    },
  ],
  ['has two accounts', hasTwoAccounts],
]
