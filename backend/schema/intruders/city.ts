/*
 * Fills a test database with clubs, evenings, accounts and online tables, and gives back the
 * callers and ids that are needed to act in it. Most of it goes through the same SQL functions
 * that accounts call, as the account in question; what they don't leave behind is inserted or
 * updated directly. The order counts: people come before clubs, clubs before evenings, grants
 * before online play, and the recounts come last. Sessions are made at the very end, for those who
 * are returned as callers with one.
 */
import type { Caller } from '../../server/database/database.ts'
import { accounts, players, type TestDatabase } from '../../server/testing-database.ts'

export interface City {
  /** The founder of a club, his second account and a guest. */
  gang: Caller[]
  /** The head of the club next door. */
  director: Caller
  /** One of the others, who has an account. */
  person: string
  /** With it an account could be joined to another one of the same person. */
  code: string
  /** Who may do whatever there is to do: he, people of his club, and an administrator of the platform. */
  rightful: Caller[]
}

/**
 * account is an id in auth.users and player one in players. Those who sign up here and the
 * ready-made accounts of the test database are both put into this form.
 */
interface Person {
  account: string
  player: string
}

/**
 * sub is the account; more adds claims such as session_id or is_anonymous.
 */
const callerOf = (sub: string, more = {}): Caller => ({ role: 'authenticated', claims: { sub, ...more } })

/** A way in which one of the people could sign in before. */
export const FORMER_ADDRESS = 'telegram_5@accounts.invalid'

/**
 * What every evening has unless its settings say otherwise. The start is taken once, when the
 * module loads, so all evenings share it.
 */
const EVENING = {
  start_time: new Date().toISOString(),
  is_published: true,
  status: 'registration',
  tournament_format: 'knockout',
  participation_fee: 1000,
  reentry_fee: 700,
  reentry_chips: 5000,
  reentry_end_level: 6,
  knockout_bounty: 50,
}
const LEVELS = [1, 2].map((level) => ({ level, big_blind: 200 * level, duration: 1200 }))
/**
 * The phones differ only in their last digit, 0 to 4.
 */
const TYPED = ['Борис', 'Вера', 'Глеб', 'Дина', 'Егор'].map((name, at) => ({
  name,
  phone: `+7916000000${at}`,
}))

async function announce({ as }: TestDatabase, account: string, settings: object): Promise<string> {
  // settings come after EVENING, so a name, a club or max_players given there wins.
  const [saved] = await as<{ id: string }>(account, 'select save_tournament($1, $2) as id', [
    { ...EVENING, ...settings },
    LEVELS,
  ])
  return String(saved?.id)
}

/**
 * Known people go in first by their player id, then the five typed ones by name and phone.
 * buildCity picks entries by their place in this order, so changing it would change who is knocked
 * out or removed below.
 */
function enter({ as }: TestDatabase, account: string, evening: string, known: Person[], is_playing = true) {
  const people = [...known.map(({ player }) => ({ player_id: player })), ...TYPED]
  const entered = people.map((one) => ({ ...one, is_playing }))
  return as(account, 'select register_players($1, $2)', [evening, entered])
}

type Add = (table: string, row: object) => Promise<string>

/** What clubs keep beside their evenings, and accounts beside their player. */
async function furnish(
  { run }: TestDatabase,
  add: Add,
  { clan_id, person }: { clan_id: string; person: Person },
) {
  const club = { clan_id }
  // The tournament template needs the id of this structure, so the structure is made first.
  const structure = await add('blind_structure_templates', { ...club, name: 'Быстрая' })
  await add('tournament_templates', { ...club, name: 'Пятница', blind_structure_template_id: structure })
  await add('club_content', { ...club, content_type: 'contact', content_key: 'phone', content_value: '+7' })
  await add('clan_legal_documents', { ...club, doc_type: 'offer_agreement', content_md: 'Правила' })
  await add('clan_seo', { ...club, meta_title: 'Клуб' })
  await run('insert into club_pushes (clan_id) values ($1)', [clan_id])
  await run(`insert into clan_secrets (clan_id, telegram_bot_token) values ($1, '1:secret')`, [clan_id])

  const own = { user_id: person.account }
  await add('notification_log', {
    ...club,
    event: 'manual',
    title: 'Т',
    body: 'Т',
    created_by: person.account,
  })
  await add('voice_settings', own)
  await add('voice_time_intervals', { ...own, name: 'Минута', seconds: 60, message: 'Минута' })
  // The account is part of the endpoint, so each of the three people furnished has a device of his
  // own.
  const device = { endpoint: `https://push/${person.account}`, p256dh: 'a', auth: 'b' }
  await add('push_subscriptions', { ...own, player_id: person.player, ...device })
}

/**
 * A club in which everything has happened once that somebody could want to change, and next door a gang with two clubs of
 * their own.
 */
export async function buildCity(database: TestDatabase): Promise<City> {
  const { run, as } = database
  // Three ways to write: direct speaks as the head of the club, as speaks for a given account, and
  // run and add name no account at all.
  const direct = (sql: string, ...values: unknown[]) => as<{ id: string }>(accounts.owner, sql, values)
  // { a: 1, b: 2 } becomes "(a,b) values ($1,$2)". Table and column names go into the text as they
  // are, and a row needs at least one column.
  const add = (table: string, row: object) => {
    const columns = Object.keys(row)
    const values = columns.map((_, at) => `$${at + 1}`)
    return database.insert(`insert into ${table} (${columns}) values (${values})`, Object.values(row))
  }
  // The account has to be there first, as the player is made in its name by create_player_safe.
  async function signUp(name: string, email: string): Promise<Person> {
    const account = await add('auth.users', { email, email_confirmed_at: 'now' })
    const made = `select player ->> 'id' as id from create_player_safe($1)`
    const [player] = await as<{ id: string }>(account, made, [name])
    return { account, player: String(player?.id) }
  }
  const head = { account: accounts.owner, player: players.owner }
  const anna = await signUp('Анна', 'anna@mail.ru')
  const late = await signUp('Опоздавший', 'late@mail.ru')
  const patient = await signUp('Терпеливый', 'patient@mail.ru')
  const members = [anna, head]

  const [founded] = await direct(`select create_club('Полночь') as id`)
  const club = { clan_id: String(founded?.id) }
  await run(`update clans set is_public = true, subdomain = 'polnoch' where id = $1`, [club.clan_id])
  await as(anna.account, 'select join_club($1)', [club.clan_id])
  // A second club of the same head; nothing else is put into it here.
  await direct(`select create_club('Полдень')`)

  // Seven people enter: Anna, the head and the five typed ones, all of them playing when the
  // tournament starts.
  async function play(name: string) {
    const evening = await announce(database, head.account, { ...club, name })
    await enter(database, head.account, evening, members)
    await direct('select start_tournament($1)', evening)
    return evening
  }
  // The results are read from the final places, so the tournament must be completed before. Place
  // 3 gives a rating from 100 to 130 with a change of 30: before and change always add up to
  // after.
  async function finish(evening: string) {
    await direct('select complete_tournament($1)', evening)
    await run(
      `insert into game_results (tournament_id, player_id, position, elo_before, elo_after, elo_change)
       select tournament_id, player_id, final_position, 100, 100 + 10 * final_position, 10 * final_position
       from tournament_registrations where tournament_id = $1`,
      [evening],
    )
  }
  await finish(await play('Прошлая пятница'))
  // Played and finished like the other one before it is archived and deleted, so results of a
  // deleted evening exist as well.
  const deleted = await play('Удалённый турнир')
  await finish(deleted)
  await direct('select archive_tournament($1), delete_tournament_safe($1)', deleted)

  const live = { tournament_id: await play('Полночный турнир') }
  // By the order of entering: 0 is Anna, 1 the head, 2 to 6 the typed ones from Борис to Егор. The
  // indexes below rest on this.
  const { rows: field } = await run<{ id: string; player_id: string }>(
    'select id, player_id from tournament_registrations where tournament_id = $1 order by created_at',
    [live.tournament_id],
  )
  await add('tournament_bounty_targets', { ...live, player_id: field[3]?.player_id, bounty_rps: 30 })
  await add('tournament_payouts', { ...live, place: 1, percentage: 100 })
  await add('voice_announcements', { ...live, message: 'Перерыв' })
  // The head knocks out Борис; Вера, who has the bounty on her, plays on, and Глеб is removed
  // next.
  await direct(
    'select eliminate_player($1, $2, $3)',
    live.tournament_id,
    field[2]?.player_id,
    field[1]?.player_id,
  )
  await direct('select remove_entries($1, array[$2::uuid])', live.tournament_id, field[4]?.id)
  // Seven entered, so 9 is a place that this field can't give; recounting the places would change
  // the row.
  await run('update tournament_registrations set final_position = 9 where id = $1', [field[2]?.id])

  // 2 + 5 = 7, exactly as many as enter below, so the table is full and the two others have to
  // queue.
  const max_players = members.length + TYPED.length
  const full = {
    tournament_id: await announce(database, head.account, { ...club, name: 'Полный стол', max_players }),
  }
  await enter(database, head.account, full.tournament_id, members, false)
  for (const { player } of [late, patient]) await add('tournament_queue', { ...full, player_id: player })
  // He leaves the queue again, but a bounty on him is added to the same tournament: a target who
  // is neither entered nor waiting.
  await direct('delete from tournament_queue where player_id = $1', patient.player)
  await add('tournament_bounty_targets', { ...full, player_id: patient.player, bounty_rps: 30 })
  await announce(database, head.account, { ...club, name: 'Открытый стол' })
  await direct(
    `insert into tournaments (clan_id, name, start_time) values ($1, 'Черновик', now())`,
    club.clan_id,
  )

  await direct(`select import_club_players($1, '[{"name": "Из списка"}]', gen_random_uuid())`, club.clan_id)

  // One of Anna's evenings was played under another name, and only she can say so.
  const other = { player_id: await add('players', { ...club, name: 'Аня', email: 'anna@mail.ru' }) }
  // This player has no account, only the same email as Anna's account. That address is what
  // connects the two.
  await add('clan_members', { ...club, ...other })
  await add('tournament_registrations', { ...full, ...other })

  // Anna has accepted her role. The offer to the late one has no accepted_at, so it is still open,
  // as is the invitation below.
  await add('club_staff', { ...club, player_id: anna.player, role: 'vovivudu', accepted_at: 'now' })
  await add('club_staff', { ...club, player_id: late.player, role: 'admin' })
  await add('clan_invitations', { ...club, player_id: late.player })
  await run(`update clan_members set hierarchy_role = 'soldier' where player_id = $1`, [anna.player])
  await furnish(database, add, { ...club, person: anna })

  // Anna once came in by her phone, which the club knows of her: another account that is hers.
  const phone = '79161112233'
  // This account gets a player of its own, so joining it to Anna's would bring two players
  // together. Its confirmed phone is the one that the club keeps for her in club_contacts.
  const forgotten = await signUp('Анна с телефона', `phone_${phone}@accounts.invalid`)
  await run('update auth.users set phone = $1, phone_confirmed_at = now() where id = $2', [
    phone,
    forgotten.account,
  ])
  await run('insert into club_contacts (clan_id, player_id, phone) values ($1, $2, $3)', [
    club.clan_id,
    anna.player,
    phone,
  ])
  // The database makes the code itself. It stands for the forgotten account and is returned as
  // City.code.
  const { rows: codes } = await run<{ code: string }>(
    'insert into app.joining_accounts (user_id) values ($1) returning code',
    [forgotten.account],
  )
  await run('insert into app.former_addresses (email, user_id) values ($1, $2)', [
    FORMER_ADDRESS,
    anna.account,
  ])

  await add('cms_content', { page_slug: 'home', content_key: 'title', content_value: 'Tavrello' })
  await add('cms_gallery', { title: 'Зал', image_url: '/hall.jpg' })
  await add('cms_settings', { setting_key: 'diamonds_without_payment', setting_value: 'true' })
  await add('cms_seo', { page_slug: 'home' })
  await add('cms_integrations', { integration_name: 'orange_data', integration_type: 'fiscal' })
  await add('fiscal_receipts', { amount: 100, is_test: true, status: 'error' })

  // The phone is given as null only because add needs some column. This account has no email and
  // no session, and its claims say that it is anonymous.
  const guest = callerOf(await add('auth.users', { phone: null }), { is_anonymous: true })
  // Goes through transaction with the whole caller, so that is_anonymous is among the claims when
  // the player is made; as is given no more than an account.
  await database.transaction((call) => call(`select create_player_safe('Гость')`), guest)
  // Each of the two founds a club, furnishes it and starts an evening there, so the gang has rows
  // of its own of most kinds that the first club has.
  for (const [account, player, name] of [
    [accounts.player, players.player, 'Рассвет'],
    [accounts.staff, players.staff, 'Закат'],
  ] as const) {
    // The column is named clan_id so that the row can be spread right into the settings of the
    // evening.
    const [made] = await as<{ clan_id: string }>(account, 'select create_club($1) as clan_id', [name])
    await furnish(database, add, { clan_id: String(made?.clan_id), person: { account, player } })
    const evening = await announce(database, account, { ...made, name })
    await enter(database, account, evening, [{ account, player }])
    await as(account, 'select start_tournament($1)', [evening])
  }

  // Something for everybody to lose.
  await run(
    `with everybody as (select id from players where user_id is not null),
       diamonds as (insert into diamond_transactions (player_id, amount, transaction_type)
         select id, 50000, 'bonus' from everybody),
       credits as (insert into player_balances (player_id, balance) select id, 1000 from everybody)
     insert into tournament_tickets (player_id, entry_count) select id, 1000 from everybody`,
  )
  // Comes after the grants above, as chips and entries are bought there. playOnline takes the four
  // by their place in the list, so the order matters.
  await playOnline(database, add, [head, anna, patient, late])
  // Once for the club and once without one, after all results are in.
  await run('select recount_ratings($1), recount_ratings()', [club.clan_id])
  await run('select add_up_clubs()')

  // A session row of its own for each sign-in, named in the claims as session_id.
  async function signIn(account: string): Promise<Caller> {
    const session_id = await add('auth.sessions', { user_id: account })
    return callerOf(account, { session_id })
  }
  const signInAll = (people: string[]) => Promise.all(people.map(signIn))
  // The head is here with a session, while director is the same account without one.
  const rightful = [head, anna, late, forgotten].map(({ account }) => account)
  return {
    gang: [...(await signInAll([accounts.player, accounts.staff])), guest],
    director: callerOf(head.account),
    person: anna.player,
    code: String(codes[0]?.code),
    rightful: await signInAll([...rightful, accounts.admin]),
  }
}

/** A cash table, and tournaments: one to come, one that is played, one that is over, and one for bots. */
async function playOnline({ run, as }: TestDatabase, add: Add, [head, anna, patient, late]: Person[]) {
  const cash = await add('poker_tables', { name: 'Кэш' })
  // Each buys 1000 chips in his own name and is then seated without an account, on seats 0, 1 and
  // 2. Patient stays away from this table.
  for (const [seat, person] of [head, anna, late].entries()) {
    await as(person?.account ?? '', 'select buy_poker_chips($1, $2, 1000)', [cash, person?.player])
    await run('select seat_poker_player($1, $2, $3)', [cash, person?.player, seat])
  }
  // Its game server went away in the middle of it.
  await add('poker_hands', { table_id: cash })

  // Makes a tournament with three levels, lets the entrants enter in their own names and starts it
  // unless told not to.
  async function open(name: string, entrants: (Person | undefined)[], starts = true) {
    // Without entrants it costs nothing, and without a price there is no rebuy either.
    const buy_in = entrants.length ? 100 : 0
    const tournament_id = await add('online_poker_tournaments', {
      name,
      buy_in,
      rebuy_enabled: buy_in > 0,
      tickets_for_top: 0,
      players_per_table: 2,
    })
    // The blinds are 10/20, 20/40 and 30/60.
    for (const level of [1, 2, 3])
      await add('online_poker_tournament_levels', {
        tournament_id,
        level,
        small_blind: 10 * level,
        big_blind: 20 * level,
        duration: 3000,
      })
    for (const person of entrants)
      await as(person?.account ?? '', 'select enter_online_tournament($1, $2)', [
        tournament_id,
        person?.player,
      ])
    if (starts) await run('select start_online_tournament_with_seating($1)', [tournament_id])
    return tournament_id
  }
  await open('Сателлит', [head, anna], false)
  await open('Проба', [], false)
  // open starts this one, since starts is left at true, and only then is it ended.
  await run(`select steer_online_tournament($1, 'end')`, [await open('Прошлый сателлит', [head, anna])])
  // Three people at tables for two: a pair and one alone. Whoever is alone, the pair has the head
  // or Anna in it, so the query below finds one of them at a table with exactly two seats taken.
  const played = await open('Идёт', [head, anna, patient])
  // Of two who sit together one has lost everything. By now one table has room for all.
  const { rows: busted } = await run<{ player_id: string; table_id: string }>(
    `select player_id, table_id from online_poker_tournament_participants as entry
     where tournament_id = $1 and player_id in ($2, $3) and 2 = (
       select count(*) from poker_table_players as seat where seat.table_id = entry.table_id) limit 1`,
    [played, head?.player, anna?.player],
  )
  const seat = [busted[0]?.player_id, busted[0]?.table_id]
  // The rebuy stays open for a day, so the loss is not final yet. The stack at the table must go
  // to 0 as well, or the entry and the seat would disagree.
  await run(
    `update online_poker_tournament_participants
     set chips = 0, busted_in = 'a hand', busted_at = now(), busted_stack = 100, rebuy_until = now() + interval '1 day'
     where player_id = $1 and table_id = $2`,
    seat,
  )
  await run('update poker_table_players set stack = 0 where player_id = $1 and table_id = $2', seat)
  // Done after the pair was looked up: the tables made for two now have nine seats each, and only
  // three people play.
  await run('update poker_tables set max_players = 9 where tournament_id = $1', [played])
  // Four bots, two of them of the same kind; only the one for cash tables is banned.
  for (const bot_kind of ['online', 'online', 'cash', 'test']) {
    const bot = await add('players', { name: 'Бот', bot_kind, email: 'bot@test.invalid' })
    if (bot_kind === 'cash') await add('poker_bans', { player_id: bot, reason: 'Сговор' })
  }
}
