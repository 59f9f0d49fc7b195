/*
 * Compares what strangers can read before a hidden club exists, while it is there, and once it is
 * public. A round of questions goes through askAsStrangers, which puts the answers of three
 * callers and of the pages into maps, and findOpened names those that differ between two rounds.
 * This works only if the same question has the same text each time, so the ids of the hidden club
 * are fixed before it is founded. The other two tests use the same backend for people whom a club
 * has entered itself.
 */
import { randomUUID } from 'node:crypto'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { ADDRESSES } from '../../../src/app/addresses.ts'
import { readAddress } from '../../server/pages/address.ts'
import { findHead, type Reader } from '../../server/pages/find-head.ts'
import { writeSitemap } from '../../server/pages/site-files.ts'
import { startTestBackend, type TestBackend } from '../../server/testing.ts'
import { askEverything, hearEverything } from './every-question.ts'

let kit: TestBackend
/** Of the hidden club: strangers ask by them, and learn none. */
const ids = {
  club: randomUUID() as string,
  player: randomUUID() as string,
  tournament: randomUUID() as string,
}
let ownClub: string

/**
 * The keys of a row become the column list and its values the parameters: { clan_id, name } gives
 * (clan_id,name) values ($1,$2). Each row is a statement of its own, so rows may have different
 * keys. Table and column names go in as plain text and must come from this code.
 */
async function insert(table: string, ...rows: object[]) {
  for (const row of rows)
    await kit.database.run(
      `insert into ${table} (${Object.keys(row)}) values (${Object.keys(row).map((_, at) => `$${at + 1}`)})`,
      Object.values(row),
    )
}

/** An evening that is played, one that is over and one to come, with all that belongs to them. */
async function addEvenings(clan_id: string, name: string, people: string[], running: string = randomUUID()) {
  // The first knocks out the second, so at least two people are needed.
  const [one, two] = people
  for (const player_id of people) {
    await insert('clan_members', { clan_id, player_id })
    await insert('club_ratings', { clan_id, player_id, games_played: 3, elo_rating: 500 })
  }
  await insert('club_content', { clan_id, content_type: 'news', content_key: '1', content_value: name })
  for (const status of ['running', 'finished', 'registration']) {
    // Only the running evening gets the id that was handed in, which is how strangers can ask for
    // it by ids.tournament. The other two have random ones.
    const id = status === 'running' ? running : randomUUID()
    const evening = { tournament_id: id }
    await insert('tournaments', { id, clan_id, name, status, start_time: 'now', is_published: true })
    await insert('blind_levels', { ...evening, level: 1, big_blind: 200 })
    await insert('tournament_payouts', { ...evening, place: 1, percentage: 100 })
    await insert('tournament_registrations', ...people.map((player_id) => ({ ...evening, player_id })))
    await insert('tournament_queue', { ...evening, player_id: one })
    await insert('tournament_bounty_targets', { ...evening, player_id: one, bounty_rps: 10 })
    await insert('knockouts', { ...evening, eliminator_id: one, eliminated_id: two })
    if (status === 'finished')
      await insert('game_results', ...people.map((player_id) => ({ ...evening, player_id, elo_change: 9 })))
  }
}

beforeAll(async () => {
  kit = await startTestBackend()
  const { database, players } = kit
  ownClub = await database.foundClub('Открытый', players.staff)
  // This reaches the clubs that exist by now. The hidden one is inserted later and keeps the
  // default.
  await database.run('update clans set is_public = true')
  await addEvenings(ownClub, 'Вечер', [players.player, players.owner])
})
afterAll(() => kit.close())

/**
 * Goes wherever a procedure takes jsonb. The name is exactly that of the hidden people, so a
 * search by name would hit them.
 */
const SOUGHT = '[{"name": "⟨player⟩"}]'
/**
 * Times differ from round to round and would look like a change. Both written moments such as
 * 2030-01-01T19:00:00Z and numbers of 13 digits are cut out.
 */
const MOMENTS = /\d{4}-\d\d-\d\d[T ][\d:.]+(Z|[+-][\d:]+)?|\b\d{13}\b/g

/** As pages do, however busy the machine is. */
const read: Reader = async (path, query) => {
  // An object is the body of a call and is posted; a string is a query and is appended to the
  // address.
  const isCall = typeof query === 'object'
  const call = {
    method: 'POST',
    body: JSON.stringify(query),
    headers: { 'content-type': 'application/json' },
  }
  const answer = await kit.ask(`rest/v1/${path}${isCall ? '' : `?${query}`}`, isCall ? call : {})
  return answer.json()
}

async function askPages() {
  const addressOf = (path: string) => readAddress(path, '', { host: 'kortaro.ru' })
  const paths = ADDRESSES.filter(({ sites }) => sites.includes('aggregator')).map(({ path }) =>
    path.replace(':clubId', ids.club),
  )
  const pages = paths.map(async (path) => {
    const { head, isMissing } = await findHead(addressOf(path), read)
    return { name: path, sql: path, answer: JSON.stringify([head, isMissing]) }
  })
  // Shaped like the answers of askEverything, so that findOpened can compare the pages in the same
  // way.
  const sitemap = { name: 'sitemap', sql: '', answer: await writeSitemap(addressOf('/sitemap.xml'), read) }
  return [...(await Promise.all(pages)), sitemap]
}

/** Everything that strangers get to read; the last one runs a club of his own. */
async function askAsStrangers() {
  const { accounts, database } = kit
  // Read anew in each round, so the hidden people count as known once they exist and their ids
  // would show up as a difference. Only ids that the questions themselves bring forth become
  // 'new'.
  const { rows } = await database.run<{ id: string }>('select id from players')
  const known = new Set(rows.map(({ id }) => id))
  /** Each answer makes a new player with an id of its own. */
  const leaveOutNew = (answer: string) =>
    answer.replace(/(?<="player_id":")[^"]+/g, (id) => (known.has(id) ? id : 'new'))
  const ask = async (account: string | null, club = ids.club) => {
    const answers = await askEverything(kit, account, { ...ids, club }, SOUGHT)
    // The text of the question is the key, which also folds the two equal questions of a procedure
    // without defaults into one.
    return new Map(
      answers.map((one) => [one.sql, { ...one, answer: leaveOutNew(one.answer.replace(MOMENTS, '')) }]),
    )
  }
  return {
    visitor: await ask(null),
    account: await ask(accounts.player),
    head: await ask(accounts.staff, ownClub),
    pages: new Map((await askPages()).map((one) => [one.name, one])),
  }
}

type Answers = Awaited<ReturnType<typeof askAsStrangers>>

/** The doors behind which something is different now. */
function findOpened(before: Answers, now: Answers) {
  const opened = (who: keyof Answers) => {
    // A question that wasn't asked before has no earlier answer and counts as changed too.
    const changed = [...now[who]].filter(([sql, { answer }]) => before[who].get(sql)?.answer !== answer)
    // A procedure can be asked with and without its optional arguments, so its name may come up
    // twice.
    return [...new Set(changed.map(([, { name }]) => name))].sort()
  }
  return {
    visitor: opened('visitor'),
    account: opened('account'),
    head: opened('head'),
    pages: opened('pages'),
  }
}

/** What a club that shows itself changes there, so these doors are known to be tried. */
const DOORS = `
  blind_levels clan_members clans club_content club_ratings find_finished_tournaments game_results get_community_figures
  get_cross_rating get_cross_rating_overview get_leaderboard get_person_clubs get_person_results get_player_clubs
  get_player_results get_player_summary get_players_public get_results_overview knockouts players queue_places search_players
  tournament_bounty_targets tournament_counts tournament_payouts tournament_queue tournament_registrations tournaments
  tournaments_display`

it('is for strangers behind every door as if it weren’t there', async () => {
  const { database } = kit
  // Has to be taken before the club is inserted: at this moment the ids belong to nothing.
  const before = await askAsStrangers()
  await insert('clans', { id: ids.club, name: '⟨club⟩' })
  const people = [ids.player, randomUUID()]
  const user_id = await database.insert(`insert into auth.users (email) values ('hidden@test.local')`)
  await insert('players', { id: ids.player, name: '⟨player⟩', user_id }, { id: people[1], name: '⟨player⟩' })
  await addEvenings(ids.club, '⟨evening⟩', people, ids.tournament)
  // That something changes somewhere is told to everybody. Whoever knows an id may use it: he comes to the club, invites the
  // person, or reads what all his evenings come to.
  expect(findOpened(before, await askAsStrangers())).toEqual({
    visitor: ['get_person', 'get_player_summary', 'live_changes', 'open_club'],
    account: ['get_person', 'get_player_summary', 'join_club', 'leave_club', 'live_changes', 'open_club'],
    head: ['ensure_club_membership', 'get_person', 'get_player_summary', 'invite_to_clan', 'live_changes'],
    pages: [],
  })

  const evenings = await database.run<{ id: string }>('select id from tournaments where clan_id = $1', [
    ids.club,
  ])
  // All names of the hidden club begin with this bracket, so one character finds any of them. The
  // ids are searched for one by one, those of the random evenings included.
  const secrets = ['⟨', ids.club, ...people, ...evenings.rows.map(({ id }) => id)]
  const { data: told } = await kit.clients.visitor.from('live_changes').select()
  const heard = JSON.stringify(told) + (await hearEverything(kit))
  expect(secrets.filter((secret) => heard.includes(secret))).toEqual([])

  // The rows stay as they are and only this flag changes. What opens now proves that the questions
  // do reach the club, and that the silence before came from its being hidden.
  await database.run('update clans set is_public = true')
  const shown = findOpened(before, await askAsStrangers())
  // More may have changed than these doors, since hearEverything has left its row in cms_content.
  expect(shown.visitor).toEqual(expect.arrayContaining(DOORS.trim().split(/\s+/)))
  expect(shown.head).toContain('find_players')
  expect(shown.pages).toEqual([`/club/${ids.club}`])
})

it('shows whom it has entered by his name his own evenings alone, until he comes himself', async () => {
  const { accounts, clients, database, players } = kit
  const club = await database.foundClub('‹quiet club›')
  const people = ['‹regular›', '‹other regular›', '‹guest›'].map((name) =>
    database.insert('insert into players (name) values ($1)', [name]),
  )
  // Promise.all keeps the order of the names, whichever insert ends first.
  const [regular = '', other = '', guest] = await Promise.all(people)
  await addEvenings(club, '‹other evenings›', [regular, other])
  const evening = await database.insert(
    `insert into tournaments (clan_id, name, start_time, is_published) values ($1, '‹evening›', now(), true)`,
    [club],
  )
  await insert('tournament_registrations', { tournament_id: evening, player_id: guest })
  // All names in this test stand in ‹ ›, so those that the player can read anywhere are picked out
  // of the answers in one go.
  const learn = async () => {
    const answers = await askEverything(kit, accounts.player, {
      club,
      player: players.player,
      tournament: evening,
    })
    return [...new Set(JSON.stringify(answers).match(/‹[^›]+›/g))].sort()
  }
  const stranger = await learn()

  // The club types the same name below, which is all that links its entries to him.
  await database.run(`update players set name = 'Иван Петров' where id = $1`, [players.player])
  const person = { name: 'Иван Петров' }
  await clients.owner.rpc('add_club_player', { p_clan_id: club, p_person: person }).throwOnError()
  // Standing in the club's list alone shows him nothing new.
  expect(await learn()).toEqual(stranger)
  await clients.owner.rpc('register_players', { p_tournament_id: evening, p_people: [person] }).throwOnError()
  // Being entered for one evening opens that evening, its guest and the club's name, but neither
  // the regulars nor their evenings.
  expect(await learn()).toEqual(['‹evening›', '‹guest›', '‹quiet club›'])
  const coming = { p_player_id: players.player, p_clan_id: club }
  // This time he makes the call himself, and the rest of the club opens.
  await clients.player.rpc('ensure_club_membership', coming).throwOnError()
  expect(await learn()).toEqual([
    '‹evening›',
    '‹guest›',
    '‹other evenings›',
    '‹other regular›',
    '‹quiet club›',
    '‹regular›',
  ])
})

it('tells nobody whom it notes, from the first moment on to after he has left', async () => {
  const { clients, database } = kit
  const p_clan_id = await database.foundClub('Молчаливый')
  const heard: string[] = []
  const channel = clients.visitor
    .channel('new players')
    .on('postgres_changes', { event: 'INSERT', schema: 'public', table: 'players' }, (change) =>
      heard.push(change.new.name),
    )
  // The listener must be ready before the first player is added, or silence would prove nothing.
  await new Promise((joined) => channel.subscribe((status) => status === 'SUBSCRIBED' && joined(status)))
  const person = { p_clan_id, p_person: { name: 'Тихий' } }
  const { data } = await clients.owner.rpc('add_club_player', person).throwOnError()
  const { player_id } = data as { player_id: string }
  await clients.owner.rpc('remove_club_player', { p_clan_id, p_player_id: player_id }).throwOnError()
  // Inserted last as the mark to wait for. The whole list is compared, so an earlier message about
  // the quiet player would make the test fail.
  await database.run(`insert into players (name) values ('Громкий')`)
  await expect.poll(() => heard).toEqual(['Громкий'])
  const read = () => clients.visitor.from('players').select('name').eq('id', player_id)
  expect((await read()).data).toEqual([])
  await database.run('update clans set is_public = true where id = $1', [p_clan_id])
  // The row outlives his removal from the club, so the empty answer above came from the club being
  // hidden and not from a missing player.
  expect((await read()).data).toHaveLength(1)
})
