/*
 * Leaves rows in the places that ordinary play doesn't reach: memberships, pictures, phone codes,
 * news, failed posts, templates, queued messages, consents, sessions and files. Most of it
 * concerns one guest, who joins every club, and the first club, whose head announces an evening.
 * Product functions are called where the steps go through them, and other rows are inserted
 * directly. Later rows use ids from earlier ones, so the order matters.
 */
import { accounts } from '../../server/testing-database.ts'
import type { Builder } from '../intruders/builder.ts'
import { announce } from '../intruders/evenings.ts'
import type { Club } from './clubs.ts'

/** What the product's own functions, its sign-in and its file store leave of somebody who has come to clubs. */
export async function leaveTraces(builder: Builder, clubs: Club[]) {
  const { run, as, add, serve, signUp } = builder
  // At least two clubs are needed: the first gets the evening and the templates, the second is the
  // one the guest leaves.
  const [club, other] = clubs as [Club, Club]
  const guest = await signUp('Харитон', 'khariton@mail.ru')
  for (const { id } of clubs) await as(guest.account, 'select join_club($1)', [id])
  await as(guest.account, 'select leave_club($1)', [other.id])
  // The outside address comes last, so it is the one in the row when outside pictures are taken up
  // next.
  for (const picture of [
    '/storage/v1/object/public/gallery/avatars/1.png',
    'https://pictures.test/khariton.jpg',
  ])
    await as(guest.account, 'update players set avatar_url = $1 where id = $2', [picture, guest.player])
  await serve('select take_outside_pictures()')
  await serve(`select keep_phone_code('79161000009', 'hash', '127.0.0.1', 100)`)
  await signUp('Филипп', 'phone_79161000010@accounts.tavrello.invalid')
  await serve(`select note_number_use('79161000010')`)

  // Set twice, so that the club has had an earlier address besides its present one.
  for (const subdomain of ['bastion', 'bastion-poker'])
    await club.direct('select set_club_address($1, $2)', subdomain)
  // Two hours from now. The timed pushes below are asked for as of 90 minutes ahead, when the
  // evening is 30 minutes away.
  const start_time = new Date(Date.now() + 7_200_000).toISOString()
  const evening = await announce(builder, club.head.account, {
    clan_id: club.id,
    name: 'Сегодня вечером',
    start_time,
  })
  // Switched on before the tournament news is taken, so that the news is taken with automatic
  // posts on.
  await club.direct('update clans set auto_post_registrations = true where id = $1')
  await serve('select take_tournament_news()')
  await serve(`select take_timed_pushes(now() + interval '90 minutes')`)
  await run(
    `insert into club_failed_posts (tournament_id, kind, clan_id, reason) values ($1, 'results', $2, 'Бот не в канале')`,
    [evening, club.id],
  )
  const structure = await add('blind_structure_templates', { clan_id: club.id, name: 'Быстрая' })
  const template = { clan_id: club.id, name: 'Пятница', blind_structure_template_id: structure }
  await add('tournament_templates', template)
  // The template above must exist by now, so that the structure is deleted while something has
  // already been made with it.
  await club.direct('delete from blind_structure_templates where (clan_id, id) = ($1, $2)', structure)
  await add('voice_commands_log', { tournament_id: evening, command: 'Пауза', success: true })
  await add('outbox', { kind: 'mail', recipient: 'khariton@mail.ru', body: 'Ссылка для входа' })
  await add('outbox', {
    kind: 'push',
    recipient: club.head.player,
    body: 'Харитон зарегистрировался на «Сегодня вечером»',
  })
  await run(`select app.end_request(gen_random_uuid(), '{"name": "Харитон"}', '1', null)`)
  await add('known_bots', { id: 1, token_hash: 'hash', username: 'bastion_bot' })
  const consent = { doc_type: 'offer_agreement', doc_version: 1 }
  await add('consent_records', { clan_id: club.id, user_id: guest.account, ...consent })
  await as(accounts.admin, `update cms_integrations set api_keys = '{"token": "secret"}'`)

  // The id of the session is kept because the refresh token below has to name it.
  const session = await add('auth.sessions', { user_id: guest.account })
  await run(`insert into auth.refresh_tokens (token_hash, session_id) values ('hash', $1)`, [session])
  // It expires at the moment it is written, so what stays is a proof that has run out.
  await run(
    `insert into auth.proofs (token_hash, user_id, purpose, expires_at) values ('hash', $1, 'recovery', now())`,
    [guest.account],
  )
  // Agreed from the old address only, so the change is still halfway.
  await run(
    `insert into auth.email_changes (user_id, new_email, old_agreed) values ($1, 'new@mail.ru', true)`,
    [guest.account],
  )
  await run(`insert into app.leaving_ways (user_id, address) values ($1, 'khariton@mail.ru')`, [
    guest.account,
  ])
  await run(`select app.tell_way('khariton@mail.ru', 'returned')`)
  await add('storage.objects', {
    bucket_id: 'gallery',
    name: 'hall.png',
    version: 'hall',
    owner_id: guest.account,
  })
}
