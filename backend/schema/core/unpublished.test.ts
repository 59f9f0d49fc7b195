/*
 * Plants texts in ⟨ ⟩ in rows that are hidden, inactive or drafts, then asks the backend whatever
 * it can be asked and searches the answers for these marks. A leak thus shows up under the name of
 * the table, view or procedure that caused it, with no check written for each. The ids collected
 * in the setup go along as arguments, so that procedures are asked about the very rows that carry
 * marks.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startTestBackend, type TestBackend } from '../../server/testing.ts'
import { askEverything, hearEverything } from './every-question.ts'

let kit: TestBackend
/** What a procedure is asked about, by what it calls its argument. */
const ids: Record<string, string> = {}

/**
 * Builds the statement from the keys of the row: { name: 'Ворон' } becomes "insert into players
 * (name) values ($1)". Table and column names enter the SQL as plain text; the values go as
 * parameters.
 */
const insert = (table: string, row: object) =>
  kit.database.insert(
    `insert into ${table} (${Object.keys(row)}) values (${Object.keys(row).map((_, at) => `$${at + 1}`)})`,
    Object.values(row),
  )

beforeAll(async () => {
  kit = await startTestBackend()
  const { database, players } = kit
  const open = await database.foundClub('Открытый')
  // Has no condition, so it must run before the hidden club is inserted, or it would open that one
  // too.
  await database.run('update clans set is_public = true')
  ids.player = await insert('players', { name: 'Ворон' })
  ids.club = await insert('clans', { name: '⟨club⟩', description: '⟨club⟩', is_public: false })
  ids.tournament = await insert('tournaments', { clan_id: open, name: '⟨draft⟩', start_time: 'now' })
  const hidden = { clan_id: ids.club }
  const entry = { tournament_id: ids.tournament, player_id: ids.player }
  // In the open club the marked rows are those with is_active false. The invitation and the entry
  // carry no mark; they tie people to the club and the draft, so that answers which depend on such
  // ties are tried as well.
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

/**
 * The pattern stops at the first closing bracket, so two marks in one answer stay two. Repeats are
 * dropped and the rest sorted, which makes the lists comparable; without a match the result is
 * empty.
 */
const marksIn = (answer: unknown) => [...new Set(JSON.stringify(answer).match(/⟨.+?⟩/g))].sort()

/** A club's own address always opens it, with what its visitors accept at the door. */
const OPEN = { open_club: ['⟨club’s head⟩', '⟨club⟩'] }

it.each([
  [null, OPEN],
  ['player', { ...OPEN, missing_consents: ['⟨club’s document⟩'] }],
] as const)('gives %s nothing unpublished from any table, view or procedure', async (member, expected) => {
  const found: Record<string, string[]> = {}
  // For null the expression stays null and no account is passed; for 'player' it becomes the id of
  // his account.
  for (const { name, answer } of await askEverything(kit, member && kit.accounts[member], ids)) {
    const marks = marksIn(answer)
    if (marks.length) found[name] = marks
  }
  // Compares the whole object, so an expected answer that no longer comes fails just as a new leak
  // does.
  expect(found).toEqual(expected)
})

it('tells nobody of it when it changes', async () => {
  expect(marksIn(await hearEverything(kit))).toEqual([])
})
