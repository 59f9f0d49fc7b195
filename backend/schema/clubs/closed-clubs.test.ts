/*
 * Checks what an administrator may do with somebody else's club, and what is left of a club's
 * people once its owner deletes it. Both tests share one backend, and each founds clubs of its own
 * through the owner's client. Visibility is changed by plain updates of the clubs' table, so it is
 * the database that has to tell the owner's change from the administrator's. The news for the
 * club's head is read from a queue that each reading empties.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startTestBackend, type TestBackend } from '../../server/testing.ts'

let kit: TestBackend
beforeAll(async () => {
  kit = await startTestBackend()
})
afterAll(() => kit.close())

const found = async (name: string) => {
  const { data } = await kit.clients.owner.rpc('create_club', { p_name: name })
  return String(data)
}
const show = (who: 'owner' | 'admin', club: string, is_public: boolean) =>
  kit.clients[who].from('clans').update({ is_public }).eq('id', club).select('id')
/**
 * Deleting with returning reads the queue and clears it in one statement, so a second call shows
 * only what has come since the first.
 */
const told = async () =>
  (await kit.database.run('delete from app.holder_news returning address, kind, detail')).rows

it('an administrator finds a club by what a complaint says, opens it as its head does, and hides it for good', async () => {
  const club = await found('Бастион')
  const { admin, owner, player } = kit.clients
  await owner.rpc('set_club_address', { p_clan_id: club, p_subdomain: 'bastion' })
  const seek = async (p_sought: string) =>
    (await admin.rpc('find_clubs', { p_sought })).data?.map(({ id }) => id)
  // The name in another case, a full link with a query, a path with the club's id and the bare
  // subdomain must lead to the same single club.
  for (const sought of ['бастион', 'https://bastion.kortaro.ru/?tab=rating', `/club/${club}`, 'bastion'])
    expect(await seek(sought), sought).toEqual([club])
  expect(await seek('bereg.kortaro.ru')).toEqual([])
  expect((await player.rpc('find_clubs', { p_sought: '' })).error?.code).toBe('42501')

  // Each account asks about itself. The administrator gets the club and the role of its owner
  // without having joined it, while a stranger gets null for both.
  const open = async (who: 'admin' | 'player') => {
    const account = { p_user_id: kit.accounts[who] }
    const { data } = await kit.clients[who].rpc('get_user_clan_id', { ...account, p_wanted: club })
    return [data, (await kit.clients[who].rpc('get_club_role', { ...account, p_clan_id: club })).data]
  }
  expect(await open('admin')).toEqual([club, 'owner'])
  expect(await open('player')).toEqual([null, null])

  // What the owner does himself makes no news, so the queue must still be empty here.
  await show('owner', club, true)
  expect(await told()).toEqual([])
  // The order matters: the administrator's hiding locks the owner out, and only the
  // administrator's showing lifts that lock. After it the owner hides and shows as he likes, which
  // adds nothing to the three pieces of news expected below.
  expect((await show('admin', club, false)).data).toHaveLength(1)
  expect((await show('owner', club, true)).error?.message).toMatch('Клуб скрыл администратор')
  await show('admin', club, true)
  await show('owner', club, false)
  expect((await show('owner', club, true)).data).toHaveLength(1)
  await admin.from('clans').delete().eq('id', club)
  const news = { address: 'owner@test.local', detail: 'Бастион' }
  expect(await told()).toEqual(
    ['hidden', 'shown', 'deleted'].map((what) => ({ ...news, kind: `club ${what}` })),
  )
})

it.each([
  ['public', ['с результатом']],
  ['hidden', []],
  ['barred', ['с результатом']],
])('a %s club takes the people along whom it has noted', async (state, left) => {
  const club = await found(`Клуб ${state}`)
  // The barred club is public first and is hidden by the administrator only after its results are
  // in, so it differs from one that was never shown.
  if (state !== 'hidden') await show('owner', club, true)
  const note = (name: string) =>
    kit.database.insert('insert into players (name, phone, clan_id) values ($1, $2, $3)', [
      name,
      '+79990001122',
      club,
    ])
  await note('без игр')
  const winner = await note('с результатом')
  for (const id of [winner, kit.players.player])
    await kit.database.run('insert into game_results (player_id, clan_id, elo_change) values ($1, $2, 70)', [
      id,
      club,
    ])
  if (state === 'barred') await show('admin', club, false)

  await kit.clients.owner.from('clans').delete().eq('id', club)
  const noted = await kit.database.run('select name, phone, hidden_in from players where clan_id = $1', [
    club,
  ])
  // Whoever was noted without a game goes in all three states. The one with a result stays unless
  // the club was never public, and loses his phone; his row still carries the id of the deleted
  // club.
  expect(noted.rows).toEqual(left.map((name) => ({ name, phone: null, hidden_in: null })))
  const own = 'select from game_results where player_id = $1 and clan_id = $2'
  // The player with an account keeps his result in each state, the hidden one included. The select
  // names no columns, so only the number of rows counts.
  expect((await kit.database.run(own, [kit.players.player, club])).affected).toBe(1)
})
