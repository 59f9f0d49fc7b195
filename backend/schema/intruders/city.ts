import type { Caller } from '../../server/database/database.ts'
import { accounts, type TestDatabase } from '../../server/testing-database.ts'

export interface City {
  /** The founder of a club, his second account and a guest. */
  gang: Caller[]
  /** The head of the club next door. */
  director: Caller
}

const caller = (sub: string, more = {}): Caller => ({ role: 'authenticated', claims: { sub, ...more } })

const EVENING = {
  is_published: true,
  status: 'registration',
  tournament_format: 'knockout',
  participation_fee: 1000,
  reentry_fee: 700,
  reentry_chips: 5000,
  reentry_end_level: 6,
  knockout_bounty: 50,
}
const LEVELS = [1, 2].map((level) => ({
  level,
  small_blind: 100 * level,
  big_blind: 200 * level,
  duration: 1200,
}))
const TYPED = ['Борис', 'Вера', 'Глеб', 'Дина', 'Егор'].map((name, at) => ({
  name,
  phone: `+7916000000${at}`,
}))

/**
 * A club with people, some of whom have an account, with evenings that are over, played and to come, and with all that it keeps
 * beside them; and next door a gang with two clubs of their own.
 */
export async function buildCity(database: TestDatabase): Promise<City> {
  const { insert, run } = database
  const { owner } = accounts
  const direct = (sql: string, ...values: unknown[]) => database.as<{ id: string }>(owner, sql, values)

  async function signUp(name: string, email: string) {
    const account = await insert('insert into auth.users (email, email_confirmed_at) values ($1, now())', [
      email,
    ])
    const [made] = await database.as<{ id: string }>(
      account,
      `select player ->> 'id' as id from create_player_safe($1)`,
      [name],
    )
    return { account, player: String(made?.id) }
  }
  const anna = await signUp('Анна', 'anna@mail.ru')
  const late = await signUp('Опоздавший', 'late@mail.ru')
  const { rows: heads } = await run<{ id: string }>('select id from players where auth_id = $1', [owner])
  const members = [anna, { account: owner, player: String(heads[0]?.id) }]

  const [founded] = await direct(`select create_club('Полночь') as id`)
  const club = String(founded?.id)
  await run(`update clans set is_public = true, subdomain = 'polnoch' where id = $1`, [club])
  await database.as(anna.account, 'select join_club($1)', [club])

  async function announce(name: string, max_players = 9) {
    const settings = { ...EVENING, name, max_players, clan_id: club, start_time: new Date().toISOString() }
    const [saved] = await direct('select save_tournament($1, $2) as id', settings, LEVELS)
    return String(saved?.id)
  }
  const enter = (evening: string, is_playing: boolean) => {
    const people = [...members.map(({ player }) => ({ player_id: player })), ...TYPED]
    return direct(
      'select register_players($1, $2)',
      evening,
      people.map((one) => ({ ...one, is_playing })),
    )
  }
  async function play(name: string) {
    const evening = await announce(name)
    await enter(evening, true)
    await direct('select start_tournament($1)', evening)
    return evening
  }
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
  const deleted = await play('Удалённый турнир')
  await finish(deleted)
  await direct('select archive_tournament($1)', deleted)
  await direct('select delete_tournament_safe($1)', deleted)
  await run('select recount_ratings($1), recount_ratings()', [club])

  // Somebody is out, somebody was removed, and a price is on a head.
  const live = await play('Полночный турнир')
  const { rows: field } = await run<{ id: string; player_id: string }>(
    'select id, player_id from tournament_registrations where tournament_id = $1 order by created_at',
    [live],
  )
  await run(
    'insert into tournament_bounty_targets (tournament_id, player_id, bounty_rps) values ($1, $2, 30)',
    [live, field[3]?.player_id],
  )
  await direct('select eliminate_player($1, $2, $3)', live, field[2]?.player_id, field[1]?.player_id)
  await direct('select remove_entries($1, array[$2::uuid])', live, field[4]?.id)
  await run('insert into tournament_payouts (tournament_id, place, percentage) values ($1, 1, 100)', [live])

  const full = await announce('Полный стол', members.length + TYPED.length)
  await enter(full, false)
  await database.as(late.account, 'insert into tournament_queue (tournament_id, player_id) values ($1, $2)', [
    full,
    late.player,
  ])
  await announce('Открытый стол')
  await direct(`insert into tournaments (clan_id, name, start_time) values ($1, 'Черновик', now())`, club)

  const kept: [table: string, row: object][] = [
    ['club_staff', { player_id: anna.player, role: 'vovivudu', accepted_at: 'now' }],
    ['clan_invitations', { player_id: late.player }],
    ['blind_structure_templates', { name: 'Быстрая' }],
    ['tournament_templates', { name: 'Пятница' }],
    ['club_content', { content_type: 'contact', content_key: 'phone', content_value: '+7' }],
    ['clan_legal_documents', { doc_type: 'offer_agreement', content_md: 'Правила' }],
    ['clan_seo', { meta_title: 'Полночь' }],
    ['club_pushes', { reminder_minutes: 30 }],
    ['clan_secrets', { telegram_bot_token: '1:secret' }],
    ['notification_log', { event: 'manual', title: 'Турнир', body: 'Сегодня' }],
  ]
  for (const [table, row] of kept)
    await run(
      `insert into ${table} (clan_id, ${Object.keys(row)}) values ($1, ${Object.keys(row).map((_, at) => `$${at + 2}`)})`,
      [club, ...Object.values(row)],
    )
  await run('insert into voice_settings (user_id) values ($1)', [anna.account])
  await run(
    `insert into voice_time_intervals (user_id, name, seconds, message) values ($1, 'Минута', 60, 'Минута')`,
    [anna.account],
  )
  await run(
    `insert into push_subscriptions (user_id, endpoint, p256dh, auth) values ($1, 'https://push/anna', 'a', 'b')`,
    [anna.account],
  )
  await run(
    `insert into cms_content (page_slug, content_key, content_value) values ('home', 'title', 'Tavrello')`,
  )

  const guest = caller(await insert('insert into auth.users default values'), { is_anonymous: true })
  const gang = [caller(accounts.player), caller(accounts.staff), guest]
  await database.transaction((call) => call(`select create_player_safe('Гость')`), guest)
  for (const [account, name] of [
    [accounts.player, 'Рассвет'],
    [accounts.staff, 'Закат'],
  ] as const)
    await database.as(account, 'select create_club($1)', [name])

  const everybody = 'from players where user_id is not null'
  await run(
    `insert into diamond_transactions (player_id, amount, transaction_type) select id, 50000, 'bonus' ${everybody}`,
  )
  await run(`insert into player_balances (player_id, balance) select id, 1000 ${everybody}`)
  await run(`insert into tournament_tickets (player_id, entry_count) select id, 1000 ${everybody}`)
  const online = await insert(
    `insert into online_poker_tournaments (name, buy_in, rebuy_enabled) values ('Сателлит', 100, true)`,
  )
  await run(
    `insert into online_poker_tournament_levels (tournament_id, level, small_blind, big_blind, duration)
     values ($1, 1, 10, 20, 300)`,
    [online],
  )
  const table = await insert(`insert into poker_tables (name) values ('Кэш')`)
  for (const [seat, { account, player }] of [...members, late].entries()) {
    await database.as(account, 'select enter_online_tournament($1, $2)', [online, player])
    await database.as(account, 'select buy_poker_chips($1, $2, 1000)', [table, player])
    await run('select seat_poker_player($1, $2, $3)', [table, player, seat])
  }
  await run('select add_up_clubs()')
  return { gang, director: caller(owner) }
}
