import { afterAll, beforeAll, expect, it } from 'vitest'
import { startTestBackend, type TestBackend } from '../../server/testing.ts'

let kit: TestBackend
/** What a procedure is asked about, by what it calls its argument. */
const ids: Record<string, string> = {}

const insert = (table: string, row: object) =>
  kit.database.insert(
    `insert into ${table} (${Object.keys(row)}) values (${Object.keys(row).map((_, at) => `$${at + 1}`)})`,
    Object.values(row),
  )

beforeAll(async () => {
  kit = await startTestBackend()
  const { database, players } = kit
  const open = await database.foundClub('Открытый')
  await database.run('update clans set is_public = true')
  ids.player = await insert('players', { name: 'Ворон' })
  ids.club = ids.clan = await insert('clans', { name: '⟨club⟩', description: '⟨club⟩', is_public: false })
  ids.tournament = await insert('tournaments', { clan_id: open, name: '⟨draft⟩', start_time: 'now' })
  const hidden = { clan_id: ids.clan }
  const entry = { tournament_id: ids.tournament, player_id: ids.player }
  const rows: [table: string, row: object][] = [
    ['club_content', { ...hidden, content_type: 'news', content_key: '1', content_value: '⟨club’s post⟩' }],
    ['clan_legal_documents', { ...hidden, doc_type: 'privacy_policy', content_md: '⟨club’s document⟩' }],
    ['clan_seo', { ...hidden, meta_title: '⟨club’s head⟩' }],
    ['tournament_templates', { ...hidden, name: '⟨club’s template⟩' }],
    ['notification_log', { ...hidden, event: 'manual', title: '⟨push⟩', body: '' }],
    [
      'club_content',
      { clan_id: open, content_type: 'news', content_key: '2', title: '⟨post⟩', is_active: false },
    ],
    [
      'clan_legal_documents',
      { clan_id: open, doc_type: 'privacy_policy', content_md: '⟨document⟩', is_active: false },
    ],
    ['clan_invitations', { clan_id: open, player_id: players.staff }],
    ['tournament_registrations', entry],
    ['cms_content', { page_slug: 'home', content_key: 'title', content_value: '⟨text⟩', is_active: false }],
    [
      'cms_content',
      {
        page_slug: 'blog',
        content_key: 'posts',
        content_value: '[{"title": "⟨article⟩", "is_published": false}]',
      },
    ],
    ['cms_gallery', { title: '⟨picture⟩', image_url: '/hall.jpg', is_active: false }],
    ['cms_settings', { setting_key: 'note', setting_value: '⟨setting⟩' }],
  ]
  for (const [table, row] of rows) await insert(table, row)
})
afterAll(() => kit.close())

const marksIn = (answer: unknown) => [...new Set(JSON.stringify(answer).match(/⟨.+?⟩/g))].sort()

/** A club's own address always opens it, with what its visitors accept at the door. */
const OPEN = { open_club: ['⟨club’s head⟩', '⟨club⟩'] }

it.each([
  ['anon', OPEN],
  ['authenticated', { ...OPEN, missing_consents: ['⟨club’s document⟩'] }],
] as const)('gives %s nothing unpublished from any table, view or procedure', async (role, expected) => {
  const caller = { role, claims: role === 'anon' ? {} : { sub: kit.accounts.player } }
  const { rows: questions } = await kit.database.run<{ name: string; sql: string }>(
    `select relname as name, format('select %s from %s', string_agg(quote_ident(attname), ', '), attrelid::regclass) as sql
     from pg_class join pg_attribute on attrelid = pg_class.oid
     where relnamespace = 'public'::regnamespace and relkind in ('r', 'v') and attnum > 0 and not attisdropped
       and has_column_privilege($1, attrelid, attnum, 'select')
     group by relname, attrelid
     union all
     select proname, format('select to_jsonb(answer) from public.%I(%s) as answer', proname, (
       select string_agg(format('%L::%s', case type::regtype::text
           when 'uuid' then $2::jsonb ->> coalesce(substring(proargnames[place] from 'clan|club|tournament'),
             substring(proname from 'clan|club|tournament'), 'player')
           when 'text' then '' when 'jsonb' then '[]' when 'integer' then '10' when 'boolean' then 'false' end,
         type::regtype), ', ' order by place)
       from unnest(proargtypes) with ordinality as arguments (type, place) where place <= given))
     from pg_proc cross join lateral (values (pronargs), (pronargs - pronargdefaults)) as ways (given)
     where pronamespace = 'public'::regnamespace and has_function_privilege($1, oid, 'execute')`,
    [role, JSON.stringify(ids)],
  )
  const found: Record<string, string[]> = {}
  await kit.database.transaction(async (run) => {
    for (const { name, sql } of questions) {
      await run('savepoint before')
      const marks = marksIn(await run(sql).catch((error) => error.message))
      await run('rollback to before')
      if (marks.length) found[name] = marks
    }
  }, caller)
  expect(found).toEqual(expected)
})

it('tells nobody of it when it changes', async () => {
  const { database, clients } = kit
  const { rows: published } = await database.run<{ table: string; column: string }>(
    `select tablename as table, attnames[2] as column from pg_publication_tables where pubname = 'supabase_realtime'`,
  )
  const heard: unknown[] = []
  for (const client of [clients.visitor, clients.player]) {
    const channel = client.channel('all')
    for (const { table } of published)
      channel.on('postgres_changes', { event: '*', schema: 'public', table }, (change) => heard.push(change))
    await new Promise((joined) => channel.subscribe((status) => status === 'SUBSCRIBED' && joined(status)))
  }
  for (const { table, column } of published) await database.run(`update ${table} set ${column} = ${column}`)
  await insert('cms_content', { page_slug: 'home', content_key: 'last', content_value: 'Конец' })
  await expect.poll(() => JSON.stringify(heard).match(/Конец/g)).toHaveLength(2)
  expect(marksIn(heard)).toEqual([])
})
