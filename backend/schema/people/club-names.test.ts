/*
 * Checks under which names a club's desk finds a person, against a real test backend whose
 * database the tests share. Before each test a new club notes «Сергей Ким» with an address, and
 * then somebody signs up with that address as «Киса», so one player has two names. The tests then
 * rename him, let him play, join him to another account or bring in namesakes, and ask the
 * database again through `find`. The last ones go the other way: what clubs have noted decides how
 * a newcomer is found or called.
 */
import { afterAll, beforeEach, expect, it } from 'vitest'
import { makeUpEmail } from '../../../src/core/made-up-email.ts'
import { startTestBackend } from '../../server/testing.ts'

const { clients, players, accounts, database, close } = await startTestBackend()
afterAll(close)

let club = ''
/** Entered by the club, with the address that he proves when he signs up as «Киса». */
let regular = { id: '', account: '' }
/**
 * Goes up once per test and is built into addresses, phone numbers and Telegram ids, since rows of
 * earlier tests are still there.
 */
let people = 0

const note = (name: string, email: string) =>
  clients.owner
    .rpc('add_club_player', { p_clan_id: club, p_person: { name, email } })
    .throwOnError()
    .then(({ data }) => (data as { player_id: string }).player_id)

/**
 * The address counts as confirmed from the start, and that is what ties the new account to a note
 * with the same address. The player is made by the service client, which names the account
 * explicitly.
 */
async function signUp(name: string, email: string) {
  const account = await database.insert(
    'insert into auth.users (email, email_confirmed_at) values ($1, now())',
    [email],
  )
  const made = await clients.service
    .rpc('create_player_safe', { p_name: name, p_user_id: account })
    .throwOnError()
  return { id: (made.data.player as { id: string }).id, account }
}

const rename = ({ id, account }: { id: string; account: string }, name: string) =>
  database.as(account, 'select update_player_safe($1, $2)', [id, name])

/**
 * A result ties a player to the name he bears at that time: names without one are lost when he
 * renames himself.
 */
const play = (player: string) =>
  database.run('insert into game_results (player_id, clan_id, position) values ($1, $2, 1)', [player, club])

/** Those who may be meant; of several the desk chooses. */
async function find(name: string, among = club) {
  // The function takes many people and answers with a list for each, so the first list belongs to
  // the one name asked here. When the call fails, `data` is null and the index throws, so a
  // failure can't pass for an empty list.
  const { data } = await clients.owner.rpc('find_players', { p_clan_id: among, p_people: [{ name }] })
  return (data as { id: string; fits: boolean; club_name: string | null }[][])[0]
    ?.filter(({ fits }) => fits)
    .map(({ id, club_name }) => [id, club_name])
}

beforeEach(async () => {
  // `find` asks within one club, so a new club keeps the «Сергей Ким» of earlier tests out of the
  // answers.
  club = await database.foundClub(`Клуб ${++people}`)
  const email = `kim${people}@mail.ru`
  await note('Сергей Ким', email)
  regular = await signUp('Киса', email)
})

it('finds whoever calls himself otherwise by the name that his club gave him, in any order of its words', async () => {
  // The second spelling differs in case, order and spacing at once.
  for (const name of ['Сергей Ким', 'ким  сергей', 'Ким Сергей'])
    expect(await find(name)).toEqual([[regular.id, 'Сергей Ким']])
  // Sought by his own name, he still comes with the one that the club gave him.
  expect(await find('Киса')).toEqual([[regular.id, 'Сергей Ким']])
  expect(await find('Сергей Ким', await database.foundClub(`Другой ${people}`))).toEqual([])

  // A refused call gives undefined, which doesn't equal an empty list. The empty lists expected
  // below therefore mean that others may search and find nothing.
  const search = async (by: typeof clients.owner, text = 'ким') =>
    (await by.rpc('search_players', { p_club_id: club, p_sought: text })).data?.map((one) => [
      one.id,
      one.club_name,
    ])
  const names = async (by: typeof clients.owner) => (await by.rpc('get_club_names', { p_clan_id: club })).data
  expect(await search(clients.owner)).toEqual([[regular.id, 'Сергей Ким']])
  expect(await names(clients.owner)).toEqual({ [regular.id]: 'Сергей Ким' })
  // Others learn no name that he doesn't use.
  await clients.player.rpc('join_club', { p_clan_id: club }).throwOnError()
  for (const other of [clients.player, clients.visitor]) expect(await search(other)).toEqual([])
  // A member finds him by the name he uses himself, but gets null where the head of the club sees
  // «Сергей Ким».
  expect(await search(clients.player, 'киса')).toEqual([[regular.id, null]])
  expect(await names(clients.player)).toEqual({})
})

it('keeps the names under which he has played, and no others', async () => {
  // The only result falls in the time of «Киса», so that name outlives both renamings. «Барс»
  // comes and goes without a game, and «Тигр» is found because it is his present name.
  await play(regular.id)
  await rename(regular, 'Барс')
  await rename(regular, 'Тигр')
  for (const name of ['Сергей Ким', 'Киса', 'Тигр'])
    expect((await find(name))?.map(([id]) => id)).toEqual([regular.id])
  expect(await find('Барс')).toEqual([])
})

it('lets nobody become a regular by taking his name, and asks who of two is meant', async () => {
  const other = { id: players.player, account: accounts.player }
  await clients.player.rpc('join_club', { p_clan_id: club }).throwOnError()
  await rename(other, 'Ким Сергей')
  expect(await find('Сергей Ким')).toHaveLength(2)
  // The remark in brackets is no part of the name: «Вера Кац» fits this note as well as the player
  // who takes that name next.
  await note('Вера Кац (должна 500)', 'kats@mail.ru')
  await rename(other, 'Вера Кац')
  expect(await find('Вера Кац')).toHaveLength(2)
  // He hasn't played as «Ким Сергей», so giving the name up leaves the regular alone again.
  await rename(other, 'player')
  expect(await find('Сергей Ким')).toEqual([[regular.id, 'Сергей Ким']])

  // Another address makes this a second person, though the words of the name are the same. Both
  // must then be marked as namesakes, in whatever order the search gives them, hence the sorting.
  const son = await note('Ким Сергей', 'son@mail.ru')
  expect(await find('Сергей Ким')).toHaveLength(2)
  const { data } = await clients.owner.rpc('search_players', { p_club_id: club, p_sought: 'ким' })
  expect(data?.map(({ id, is_namesake }) => [id, is_namesake]).sort()).toEqual(
    [
      [regular.id, true],
      [son, true],
    ].sort(),
  )
})

it('goes on knowing him when two of his accounts are joined, until the club forgets him', async () => {
  await play(regular.id)
  const last = await signUp('Лев', `lev${people}@mail.ru`)
  // The first id is the one that stays. «Киса» goes over to it because of the game played above,
  // and «Сергей Ким» because the club noted it.
  await database.run('select app.join_players($1, $2, $3)', [last.id, regular.id, regular.account])
  for (const name of ['Сергей Ким', 'Киса', 'Лев'])
    expect((await find(name))?.map(([id]) => id)).toEqual([last.id])
  await database.run('delete from clan_members where clan_id = $1', [club])
  await database.run('select app.forget_noted($1, array[$2::uuid])', [club, last.id])
  expect(await find('Сергей Ким')).toEqual([])
})

it('takes him by his number alone for whom other clubs have noted under such a name', async () => {
  // The sum is made before the text: with `people` at 5 the number ends in 1005, so its length
  // stays the same from test to test.
  const phone = `7916555${1000 + people}`
  const others = [await database.foundClub(`Второй ${people}`), await database.foundClub(`Третий ${people}`)]
  for (const [at, name] of ['Ким Сергей', 'Сергей Ким'].entries())
    await database.run('insert into players (name, phone, clan_id) values ($1, $2, $3)', [
      name,
      phone,
      others[at],
    ])
  // Until here the notes of the two clubs and the account have nothing but a name in common. The
  // confirmed number connects them, and both clubs then find the regular instead of their own
  // note.
  await database.run('update auth.users set phone = $1, phone_confirmed_at = now() where id = $2', [
    phone,
    regular.account,
  ])
  for (const other of others)
    expect((await find('Сергей Ким', other))?.map(([id]) => id)).toEqual([regular.id])
})

// Each row gives the end of the title, the name that the club notes, whether the club is public,
// and the name that the new player ends up with.
it.each([
  ['gives way to the whole one', 'Вера Кац', true, 'Вера Кац'],
  ['stays where a club has noted a nickname', 'Тётя Тильт', true, 'Вера'],
  ['stays where a hidden club alone knows the whole one', 'Вера Кац', false, 'Вера'],
])('a first name from Telegram %s', async (_, name, isPublic, expected) => {
  const telegram = { telegram_id: String(7000 + people), telegram_username: `vera_${people}` }
  await database.run('update clans set is_public = $1 where id = $2', [isPublic, club])
  // The username is the link: the note has it, and so has the account made below. The player is
  // created as «Вера» in all three cases, so a different name in the answer can only come from the
  // note.
  const p_person = { name, telegram_username: telegram.telegram_username }
  await clients.owner.rpc('add_club_player', { p_clan_id: club, p_person }).throwOnError()
  const p_user_id = await database.insert(
    'insert into auth.users (email, raw_app_meta_data, raw_user_meta_data) values ($1, $2, $3)',
    [
      makeUpEmail({ way: 'telegram', number: telegram.telegram_id }),
      telegram,
      { ...telegram, telegram_first_name: 'Вера' },
    ],
  )
  const made = await clients.service.rpc('create_player_safe', { p_name: 'Вера', p_user_id }).throwOnError()
  expect(made.data.player).toMatchObject({ name: expected })
})
