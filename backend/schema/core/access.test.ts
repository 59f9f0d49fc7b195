/*
 * Compares what each kind of user can really do with the tables against the list of rights below.
 * One row per table is put in with the service client, then triggers are added that make a
 * permitted write fail with a code of its own. After that, reading and writing can be tried by
 * everybody on the same rows without changing them. The remaining tests ask the Postgres catalogue
 * about what such tries can't show: overlapping policies, columns closed to updates and tables
 * missing from the list.
 */
import { randomUUID } from 'node:crypto'
import type { SupabaseClient } from '@supabase/supabase-js'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startTestBackend } from '../../server/testing.ts'

// Who may read (r), insert (i), update (u) and delete (d) a row that belongs to the player and, where
// there is one, to the club in which he is a member, the staff a director and the owner its head. The club is hidden, and
// its tournament a draft in which the player stands.
const RIGHTS = `
  table                                 visitor  player  staff  owner  admin
  players                               r        riu     r      r      riu
  profiles                              -        r       -      -      r
  user_roles                            -        r       -      -      r
  phone_codes                           -        -       -      -      -

  clans                                 -        r       ru     riud   riud
  clan_members                          -        rid     r      riud   riud
  clan_invitations                      -        ru      -      rid    rid
  club_staff                            -        -       r      riu    riu
  club_contacts                         -        -       -      -      -
  club_content                          -        r       riud   riud   riud
  clan_legal_documents                  -        r       r      riud   riud
  clan_seo                              -        r       r      riud   riud
  clan_secrets                          -        -       -      -      -
  known_bots                            -        -       -      -      -

  tournaments                           -        r       riu    riud   riud
  blind_levels                          -        r       riud   riud   riud
  blind_structure_templates             -        -       riud   riud   riud
  tournament_templates                  -        -       riud   riud   riud
  tournament_registrations              -        rud     riud   riud   riud
  tournament_queue                      -        rd      rd     rd     rd
  knockouts                             -        r       r      r      r
  tournament_bounty_targets             -        r       riud   riud   riud
  tournament_payouts                    -        r       riud   riud   riud
  game_results                          -        r       r      r      r
  club_ratings                          -        r       r      r      r

  live_changes                          r        r       r      r      r
  own_changes                           -        r       -      -      r
  voice_announcements                   -        -       ru     ru     ru
  voice_commands_log                    -        -       r      r      r
  voice_settings                        -        riud    -      -      -
  voice_time_intervals                  -        riud    -      -      -
  push_subscriptions                    -        rid     -      -      -
  club_pushes                           -        -       r      riu    riu
  club_failed_posts                     -        -       r      r      r
  sent_timed_pushes                     -        -       -      -      -
  tournament_news                       -        -       -      -      -
  notification_log                      -        -       ri     ri     ri
  consent_records                       -        r       -      -      -
  outbox                                -        -       -      -      r

  cms_content                           r        r       r      r      riud
  cms_seo                               r        r       r      r      riud
  cms_gallery                           r        r       r      r      riud
  cms_settings                          -        -       -      -      riud
  cms_integrations                      -        -       -      -      riud
  cms_integration_keys                  -        -       -      -      -
  fiscal_receipts                       -        -       -      -      ru

  online_poker_tournaments              r        r       r      r      r
  online_poker_tournament_levels        r        r       r      r      r
  online_poker_tournament_payouts       r        r       r      r      r
  online_poker_tournament_participants  r        r       r      r      r
  online_cancellations                  -        rd      -      -      -
  poker_tables                          r        r       r      r      riu
  poker_table_players                   r        r       r      r      r
  poker_seat_changes                    -        r       -      -      r
  poker_servers                         -        -       -      -      -
  poker_bans                            -        -       -      -      rd
  online_seat_orders                    -        -       -      -      r
  poker_hands                           -        r       r      r      r
  poker_hand_players                    -        r       r      r      r
  poker_actions                         -        r       r      r      r
  departed_players                      -        -       -      -      r
  diamond_wallets                       -        r       -      -      r
  diamond_transactions                  -        r       -      -      r
  player_balances                       -        r       -      -      r
  credit_movements                      -        r       -      -      r
  tournament_tickets                    -        r       -      -      r

  player_contacts                       -        r       r      r      r
  club_telegram                         -        -       r      r      r`

const backend = await startTestBackend()
afterAll(() => backend.close())

const { accounts, players } = backend
/**
 * The player exists as soon as the backend has started, so his id is taken over instead of being
 * made up.
 */
const ids = new Map([['players', players.player]])
/**
 * Hands out one id per table and remembers it. A row can so refer to another before that is
 * inserted: id('clans') in the club below is the same id that the clans row gets in beforeAll.
 */
function id(table: string) {
  const known = ids.get(table) ?? randomUUID()
  ids.set(table, known)
  return known
}

/**
 * The same person under two keys: some tables point to the account, others to the player.
 */
const account = { user_id: accounts.player }
const own = { player_id: players.player }
const club = { clan_id: id('clans') }
const live = { tournament_id: id('tournaments') }
const online = { tournament_id: id('online_poker_tournaments') }
const table = { table_id: id('poker_tables') }
const hand = { hand_id: id('poker_hands'), ...own, seat_number: 0 }

type Row = Record<string, unknown>

/**
 * Each row serves three times: as the one stored, as the one whose insert is tried, and as the
 * source of columns to update. The order matters twice. Rows are inserted from top to bottom, so a
 * club has to come before its members and a tournament before its levels, and the results are
 * compared with RIGHTS line by line.
 */
const rows: Record<string, Row> = {
  players: { ...account, name: 'Игрок' },
  profiles: { ...account, full_name: 'Игрок' },
  user_roles: { ...account, role: 'user' },
  phone_codes: { phone: '+79990000000', code_hash: 'a' },

  clans: { name: 'Клуб', don_player_id: players.owner },
  clan_members: { ...club, ...own, hierarchy_role: 'member' },
  clan_invitations: { ...club, ...own },
  club_staff: { ...club, player_id: players.staff, role: 'vovivudu' },
  club_contacts: { ...club, player_id: players.admin, phone: '1' },
  club_content: { ...club, content_type: 'hero', content_key: 'title' },
  clan_legal_documents: { ...club, doc_type: 'offer_agreement' },
  clan_seo: { ...club, meta_title: 'Клуб' },
  clan_secrets: { ...club, telegram_bot_token: 'secret' },
  known_bots: { token_hash: 'a', id: 1, username: 'club_bot' },

  tournaments: { ...club, name: 'Вечерний', start_time: '2026-01-01T18:00:00Z' },
  blind_levels: { ...live, level: 1, big_blind: 200 },
  blind_structure_templates: { ...club, name: 'Быстрая' },
  tournament_templates: { ...club, name: 'Пятница' },
  tournament_registrations: { ...live, ...own },
  tournament_queue: { ...live, ...own, position: 1 },
  knockouts: { ...live, eliminator_id: players.player, eliminated_id: players.staff },
  tournament_bounty_targets: { ...live, ...own, bounty_rps: 10 },
  tournament_payouts: { ...live, place: 1, percentage: 100 },
  game_results: { ...live, ...own },
  club_ratings: { ...club, ...own },

  live_changes: { subject: 'tournaments:published' },
  own_changes: { subject: `own:${players.player}:wallet` },
  voice_announcements: { ...live, message: 'Перерыв', delivered_at: null },
  voice_commands_log: { ...live, command: 'start', success: true },
  voice_settings: account,
  voice_time_intervals: { ...account, name: 'За минуту', seconds: 60, message: 'Минута' },
  push_subscriptions: { ...account, endpoint: 'https://push', p256dh: 'a', auth: 'b' },
  club_pushes: { ...club, reminder_minutes: 30 },
  club_failed_posts: { ...live, kind: 'results', ...club, reason: 'chat not found' },
  sent_timed_pushes: { ...live, event: 'tournament_reminder', day: '2026-01-01' },
  tournament_news: { ...live, kind: 'open' },
  notification_log: { ...club, event: 'manual', title: 'Турнир', body: 'Сегодня' },
  consent_records: { ...club, ...account, doc_type: 'offer_agreement', doc_version: 1 },
  outbox: { kind: 'mail', recipient: 'a@b.c', body: 'Привет' },

  cms_content: { page_slug: 'home', content_key: 'title' },
  cms_seo: { page_slug: 'home' },
  cms_gallery: { title: 'Зал', image_url: '/hall.jpg' },
  cms_settings: { setting_key: 'yandex_metrica_id', category: 'tracking' },
  cms_integrations: { integration_name: 'orange_data', integration_type: 'fiscal' },
  cms_integration_keys: { integration_id: id('cms_integrations'), api_keys: {} },
  fiscal_receipts: { amount: 100, is_test: true, status: 'error' },

  online_poker_tournaments: { name: 'Сателлит', buy_in: 0 },
  online_poker_tournament_levels: { ...online, level: 1, duration: 300, is_break: true },
  online_poker_tournament_payouts: { ...online, position: 1, percentage: 100 },
  online_poker_tournament_participants: { ...online, ...own, status: 'registered', chips: 5000 },
  online_cancellations: { ...own, ...online, name: 'Сателлит', buy_in: 0 },
  poker_tables: { name: 'Стол' },
  poker_table_players: { ...table, ...own, seat_number: 0 },
  poker_seat_changes: { ...table, ...own, kind: 'leave' },
  poker_servers: { address: 'localhost:1' },
  poker_bans: { ...own, reason: 'Сговор' },
  online_seat_orders: { ...online, ...own, kind: 'out' },
  poker_hands: { ...table, hand_number: 1 },
  poker_hand_players: { ...hand, stack_start: 100, hole_cards: ['Ah', 'Kh'] },
  poker_actions: { ...hand, phase: 'flop', action_type: 'check', action_order: 1 },
  departed_players: { name: 'Бывший' },
  diamond_wallets: own,
  diamond_transactions: {
    ...own,
    wallet_id: id('diamond_wallets'),
    amount: 1,
    balance_before: 0,
    balance_after: 1,
    transaction_type: 'bonus',
  },
  player_balances: own,
  credit_movements: {
    ...own,
    type: 'credit',
    amount: 1,
    balance_before: 0,
    balance_after: 1,
    description: '',
  },
  tournament_tickets: own,
}

/**
 * These are tried like tables but not filled in beforeAll, as they show data stored elsewhere.
 * They come after the rows, as their lines do at the end of RIGHTS.
 */
const views: typeof rows = { player_contacts: { id: id('players') }, club_telegram: club }

/** What is only changed, never inserted. */
const changes: typeof rows = {
  clan_invitations: { status: 'declined' },
  clan_members: { hierarchy_role: 'capo' },
  poker_tables: { status: 'paused' },
  tournament_registrations: { pending_addon: false },
  fiscal_receipts: { status: 'pending' },
}

/** Rows without an `id` from here are found by their first column. */
const keyed = [
  'club_contacts',
  'profiles',
  'user_roles',
  'phone_codes',
  'clan_secrets',
  'live_changes',
  'own_changes',
  'cms_integration_keys',
  'club_pushes',
  'club_failed_posts',
  'sent_timed_pushes',
  'tournament_news',
]

/** Without the types of the tables, whose names are data here. */
const clientOf = (who: string) => (backend.clients as Record<string, unknown>)[who] as SupabaseClient

beforeAll(async () => {
  for (const [name, row] of Object.entries(rows)) {
    // Tables listed in keyed go in as they are; the others get the id under which they are looked
    // up later.
    const whole = keyed.includes(name) ? row : { id: id(name), ...row }
    const { error } = await clientOf('service').from(name).insert(whole)
    // The accounts have brought some along.
    if (error && error.code !== '23505') throw new Error(`${name}: ${error.message}`)
  }
  // The member gets a family rank here, before the triggers exist, as this update would run into
  // them too.
  await backend.database.run("update clan_members set hierarchy_role = 'soldier'")
  // From now on a write that is permitted fails with a code of its own, and so changes nothing.
  await backend.database.script(`
    create function app.permit() returns trigger language plpgsql as
      'begin raise exception using errcode = ''MAYDO''; end';
    do $$ declare target regclass; begin
      for target in select oid from pg_class where relnamespace = 'public'::regnamespace and relkind = 'r' loop
        execute format('create trigger "1" after insert or update or delete on %s
                        for each row execute function app.permit()', target);
      end loop;
    end $$`)
})

/** That a row exists already is only found when nothing else speaks against it. */
const isPermitted = ({ error }: { error: { code: string } | null }) =>
  error?.code === 'MAYDO' || error?.code === '23505'

/**
 * Tries the four operations as one user and returns the letters of those that work, in the fixed
 * order r, i, u, d that RIGHTS uses.
 */
async function tryAll(client: SupabaseClient, name: string, row: Row) {
  const found = keyed.includes(name) || name in views ? Object.entries(row) : []
  // For a keyed table or a view, this takes the first column of its row, such as clan_id for
  // club_pushes. For the rest found is empty, and the default looks by id.
  const [[key, value] = ['id', id(name)]] = found
  // Selects no more than the key, so that a right to read some of the columns is enough. Rows
  // hidden by a policy come back as an empty list, not as an error.
  const read = await client.from(name).select(key).eq(key, value)
  // One column at a time, because the right to update can be granted by column and a single closed
  // one would fail the whole statement. In clans, staff may change name but not don_player_id, and
  // still get their u. An entry in changes replaces the row's own value: clan_members is tried
  // with 'capo', not 'member'.
  const updates = await Promise.all(
    Object.entries({ ...row, ...changes[name] }).map(([column, same]) =>
      client
        .from(name)
        .update({ [column]: same })
        .eq(key, value),
    ),
  )
  // The row goes in without the id it was stored under, so a clash, if there is one, comes from
  // another unique key. As no write lasts, an earlier try can't spoil a later one.
  const rights = [
    read.data?.length && 'r',
    isPermitted(await client.from(name).insert(row)) && 'i',
    updates.some(isPermitted) && 'u',
    isPermitted(await client.from(name).delete().eq(key, value)) && 'd',
  ]
  // A dash stands for no right at all, as in the list, and keeps the columns aligned when the line
  // is split at its spaces.
  return rights.filter(Boolean).join('') || '-'
}

it('gives everybody what is his', async () => {
  // The heading gives up its first word, and the rest are the people. They are used as keys of
  // backend.clients, so a column has to be called what its client is called. Blank lines that
  // group the tables are dropped.
  const [[, ...people] = [], ...expected] = RIGHTS.split('\n')
    .filter((line) => line.trim())
    .map((line) => line.trim().split(/ +/))
  const found: string[][] = []
  for (const [name, row] of Object.entries({ ...rows, ...views })) {
    // All people can try a table at the same time, since nobody's write leaves anything behind for
    // the others to trip over.
    found.push([name, ...(await Promise.all(people.map((who) => tryAll(clientOf(who), name, row))))])
  }
  // Joined into lines, a difference shows the table and its rights at once, for example 'players r
  // riu r r riu'.
  expect(found.map((line) => line.join(' '))).toEqual(expected.map((line) => line.join(' ')))
})

it('holds for the row as it becomes, too', async () => {
  // Two rules that allow an update may each be met by one side of it: a guard has to compare them.
  const { rows: tables } = await backend.database.run<{ name: string }>(
    `select tablename as name from pg_policies
     where schemaname = 'public' and permissive = 'PERMISSIVE' and cmd in ('ALL', 'UPDATE')
     group by tablename having count(*) > 1`,
  )
  // Postgres joins permissive policies with OR, separately for the row as it was and as it
  // becomes. A second policy for updates on another table adds its name here, and the test fails
  // until somebody has looked at how the two work together.
  expect(tables).toEqual([{ name: 'tournament_registrations' }])
})

it('lets staff change all of a club that is theirs to change', async () => {
  // A new column is either granted in 110-clubs.sql or stands here.
  const others = [
    'id',
    'don_player_id',
    'owner_id',
    'total_rating',
    'subdomain',
    'custom_domain',
    'custom_domain_verified',
  ]
  // System columns have negative numbers, and dropped ones remain in the catalogue, hence both
  // conditions. The role asked about is shared by everybody who is signed in, so these columns are
  // closed to direct updates by the owner as well.
  const { rows: columns } = await backend.database.run<{ name: string }>(
    `select attname as name from pg_attribute where attrelid = 'clans'::regclass and attnum > 0 and not attisdropped
       and not has_column_privilege('authenticated', attrelid, attnum, 'update') order by attnum`,
  )
  // Compared in the order of the table's columns, and in both directions: a new column without a
  // grant makes the list longer, and one that is newly granted makes it shorter. Either way the
  // test fails.
  expect(columns.map(({ name }) => name)).toEqual([
    ...others,
    'created_at',
    'has_chosen_visibility',
    'is_barred',
  ])
})

it('forgets no table', async () => {
  const { rows: tables } = await backend.database.run<{ name: string }>(
    `select relname as name from pg_class where relnamespace = 'public'::regnamespace and relkind = 'r'`,
  )
  // A new table fails here until it has a row above. With that row it is tried by everybody, and
  // so needs a line in RIGHTS too. Views aren't asked for, as relkind 'r' means ordinary tables.
  expect(tables.map((table) => table.name).filter((name) => !(name in rows))).toEqual([])
})
