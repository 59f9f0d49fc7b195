/*
 * Runs findHead on addresses made by readAddress, with small hand-written readers in place of a
 * backend. Each reader answers by its arguments, so a test fails when the wrong club is asked for.
 */
import { expect, it } from 'vitest'
import { readAddress } from './address.ts'
import { findHead, type Reader } from './find-head.ts'

it.each([
  ['www.club.example', 'club.example', 'https://club.example'],
  ['club.example', 'www.club.example', 'https://www.club.example'],
  ['other.example', 'club.example', undefined],
])('leads from %s to the club that has %s', async (host, held, movedTo) => {
  const read = (async (_path, asked) =>
    (asked as { p_custom_domain: string }).p_custom_domain === held ? { id: 'club' } : null) as Reader
  const address = readAddress('/news', '', { host, 'x-forwarded-proto': 'https' })
  expect(await findHead(address, read)).toMatchObject({ isMissing: true, ...(movedTo && { movedTo }) })
})

it('names the club that is open over the catalogue in what messengers show of the link', async () => {
  const id = '7cb14df8-f11e-227f-b230-39d43a49bf80'
  const club = { id, name: 'Новая карта', city: 'Тверь', is_public: true }
  const read = (async (path, asked) =>
    path === 'rpc/open_club' ? ((asked as { p_id: string }).p_id === id ? club : null) : []) as Reader
  const headOf = async (search: string) =>
    (await findHead(readAddress('/clans', search, { host: 'localhost' }), read)).head
  const { shared } = await headOf(`?mode=aggregator&club=${id}`)
  expect(shared.title).toContain('Новая карта')
  expect(shared.description).toContain('Тверь')
  // No club, a well-formed id that nobody has (8cb14df8-…), and one that is no UUID and is never
  // asked for: each falls back to the catalogue's own title.
  for (const other of ['', `&club=${id.replace('7', '8')}`, '&club=1'])
    expect((await headOf(`?mode=aggregator${other}`)).shared.title).toContain('клубы')
})
