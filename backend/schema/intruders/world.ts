import type { Caller } from '../../server/database/database.ts'
import { accounts, players, type TestDatabase } from '../../server/testing-database.ts'
import { type Builder, createBuilder, type Person } from './builder.ts'
import { announce, enter, holdEvenings } from './evenings.ts'
import { playOnline } from './online-play.ts'

export interface World {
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

const callerOf = (sub: string, more = {}): Caller => ({ role: 'authenticated', claims: { sub, ...more } })

/** A way in which one of the people could sign in before. */
export const FORMER_ADDRESS = 'telegram_5@accounts.tavrello.invalid'

/**
 * A club in which everything has happened once that somebody could want to change, and next door a gang with two clubs of
 * their own.
 */
export async function buildWorld(database: TestDatabase): Promise<World> {
  const builder = createBuilder(database)
  const { run, as, add, direct, signUp } = builder
  const head = { account: accounts.owner, player: players.owner }
  const anna = await signUp('Анна', 'anna@mail.ru')
  const late = await signUp('Опоздавший', 'late@mail.ru')
  const patient = await signUp('Терпеливый', 'patient@mail.ru')

  const [founded] = await direct(`select create_club('Полночь') as id`)
  const club = { clan_id: String(founded?.id) }
  await run(`update clans set is_public = true, subdomain = 'polnoch' where id = $1`, [club.clan_id])
  await as(anna.account, 'select join_club($1)', [club.clan_id])
  await direct(`select create_club('Полдень')`)
  const evening = await holdEvenings(builder, club, { head, anna, late, patient })
  await direct(`select import_club_players($1, '[{"name": "Из списка"}]', gen_random_uuid())`, club.clan_id)

  const removed = [
    await add('players', { ...club, name: 'Бывший' }),
    await add('players', { ...club, name: 'Прежний' }),
  ]
  for (const player_id of removed) await add('clan_members', { ...club, player_id })
  await direct('select remove_players($2::uuid[], $1)', club.clan_id, `{${removed}}`)

  // One of Anna's evenings was played under another name, and only she can say so.
  const other = { player_id: await add('players', { ...club, name: 'Аня', email: 'anna@mail.ru' }) }
  await add('clan_members', { ...club, ...other })
  await add('tournament_registrations', { tournament_id: evening, ...other })

  await add('club_staff', { ...club, player_id: anna.player, role: 'vovivudu', accepted_at: 'now' })
  await add('club_staff', { ...club, player_id: late.player, role: 'admin' })
  await add('clan_invitations', { ...club, player_id: late.player })
  await run(`update clan_members set hierarchy_role = 'soldier' where player_id = $1`, [anna.player])
  await furnish(builder, club, anna)
  const forgotten = await addForgottenAccount(builder, club, anna)
  await furnishPlatform(builder)
  const guest = await letGangIn(builder)

  // Something for everybody to lose.
  await run(
    `with everybody as (select id from players where user_id is not null),
       diamonds as (insert into diamond_transactions (player_id, amount, transaction_type)
         select id, 50000, 'bonus' from everybody),
       credits as (insert into player_balances (player_id, balance) select id, 1000 from everybody)
     insert into tournament_tickets (player_id, entry_count) select id, 1000 from everybody`,
  )
  await playOnline(builder, [head, anna, patient, late])
  await run('select recount_ratings($1), recount_ratings()', [club.clan_id])
  await run('select add_up_clubs()')

  async function signIn(account: string): Promise<Caller> {
    const session_id = await add('auth.sessions', { user_id: account })
    return callerOf(account, { session_id })
  }
  const signInAll = (people: string[]) => Promise.all(people.map(signIn))
  const own = [head, anna, late].map(({ account }) => account)
  return {
    gang: [...(await signInAll([accounts.player, accounts.staff])), guest],
    director: callerOf(head.account),
    person: anna.player,
    code: forgotten.code,
    rightful: await signInAll([...own, forgotten.account, accounts.admin]),
  }
}

/** What clubs keep beside their evenings, and accounts beside their player. */
async function furnish({ run, add }: Builder, club: { clan_id: string }, person: Person) {
  const structure = await add('blind_structure_templates', { ...club, name: 'Быстрая' })
  await add('tournament_templates', { ...club, name: 'Пятница', blind_structure_template_id: structure })
  await add('club_content', { ...club, content_type: 'contact', content_key: 'phone', content_value: '+7' })
  await add('clan_legal_documents', { ...club, doc_type: 'offer_agreement', content_md: 'Правила' })
  await add('clan_seo', { ...club, meta_title: 'Клуб' })
  await run('insert into club_pushes (clan_id) values ($1)', [club.clan_id])
  await run(`insert into clan_secrets (clan_id, telegram_bot_token) values ($1, '1:secret')`, [club.clan_id])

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
  const device = { endpoint: `https://push/${person.account}`, p256dh: 'a', auth: 'b' }
  await add('push_subscriptions', { ...own, player_id: person.player, ...device })
}

/** Anna once came in by her phone, which the club knows of her: another account that is hers. */
async function addForgottenAccount({ run, signUp }: Builder, { clan_id }: { clan_id: string }, anna: Person) {
  const phone = '79161112233'
  const { account } = await signUp('Анна с телефона', `phone_${phone}@accounts.tavrello.invalid`)
  await run('update auth.users set phone = $1, phone_confirmed_at = now() where id = $2', [phone, account])
  await run('insert into club_contacts (clan_id, player_id, phone) values ($1, $2, $3)', [
    clan_id,
    anna.player,
    phone,
  ])
  await run('insert into app.former_addresses (email, user_id) values ($1, $2)', [
    FORMER_ADDRESS,
    anna.account,
  ])
  const { rows } = await run<{ code: string }>(
    'insert into app.joining_accounts (user_id) values ($1) returning code',
    [account],
  )
  const code = String(rows[0]?.code)
  // She has a new number, too, and has typed the code that was sent to it.
  await run(`insert into phone_codes (phone, code_hash, proof) values ('79161112244', 'hash', $1)`, [code])
  return { account, code }
}

async function furnishPlatform({ add }: Builder) {
  await add('cms_content', { page_slug: 'home', content_key: 'title', content_value: 'Tavrello' })
  await add('cms_gallery', { title: 'Зал', image_url: '/hall.jpg' })
  await add('cms_settings', { setting_key: 'diamonds_without_payment', setting_value: 'true' })
  await add('cms_seo', { page_slug: 'home' })
  await add('cms_integrations', { integration_name: 'orange_data', integration_type: 'fiscal' })
  await add('fiscal_receipts', { amount: 100, is_test: true, status: 'error' })
}

/** Two of them have clubs with an evening in each. Gives the third, a guest. */
async function letGangIn(builder: Builder): Promise<Caller> {
  const { as, add, transaction } = builder
  const guest = callerOf(await add('auth.users', { phone: null }), { is_anonymous: true })
  await transaction((call) => call(`select create_player_safe('Гость')`), guest)
  for (const [account, player, name] of [
    [accounts.player, players.player, 'Рассвет'],
    [accounts.staff, players.staff, 'Закат'],
  ] as const) {
    const [made] = await as<{ clan_id: string }>(account, 'select create_club($1) as clan_id', [name])
    const club = { clan_id: String(made?.clan_id) }
    await furnish(builder, club, { account, player })
    const evening = await announce(builder, account, { ...club, name })
    await enter(builder, account, evening, [{ account, player }])
    await as(account, 'select start_tournament($1)', [evening])
  }
  return guest
}
