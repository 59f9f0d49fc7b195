/*
 * Checks who may still write as the disk fills up, using a copy of the database and a made-up
 * answer from statfs. The same callers go through a new watch for each amount of free space, and
 * the names of those let through are compared.
 */
import { statfs } from 'node:fs/promises'
import { afterAll, expect, it, vi } from 'vitest'
import type { Caller } from '../database/database.ts'
import { accounts, openCopy, players } from '../testing-database.ts'
import { watchDisk } from './disk.ts'

vi.mock('node:fs/promises', async (original) => ({ ...(await original<object>()), statfs: vi.fn() }))
vi.spyOn(console, 'warn').mockImplementation(() => {})
const database = await openCopy()
afterAll(() => database.close())

it('keeps the last of the disk for what the staff of clubs press', async () => {
  // Everybody but the admin becomes a year old, which leaves that account as the newcomer.
  await database.run(`update auth.users set created_at = now() - interval '1 year' where id <> $1`, [
    accounts.admin,
  ])
  const club = await database.foundClub('Клуб', players.owner)
  await database.run(`update clans set created_at = now() - interval '1 year' where id = $1`, [club])
  await database.run('delete from user_roles')
  const account = (sub: string, more = {}): Caller => ({ role: 'authenticated', claims: { sub, ...more } })
  const people = {
    'new account': undefined,
    visitor: { role: 'anon', claims: {} },
    guest: account(accounts.player, { is_anonymous: true }),
    newcomer: account(accounts.admin),
    player: account(accounts.player),
    head: account(accounts.owner),
    upkeep: { role: 'service_role', claims: {} },
  } as const
  // In blocks of 1024 bytes this is one gigabyte, less than a tenth of the 100 GB disk, so the
  // watch works out exactly the number passed as left.
  const GB_BLOCKS = 1024 ** 2
  const findWriters = async (left: number) => {
    vi.mocked(statfs).mockResolvedValue({
      bsize: 1024,
      blocks: 100 * GB_BLOCKS,
      bavail: left * GB_BLOCKS,
    } as never)
    // A watch looks at the disk at most once in five seconds, so a reused one would still go by
    // the former amount.
    const insist = watchDisk('data', database)
    const tries = Object.entries(people).map(([name, caller]) =>
      insist(caller).then(
        () => name,
        () => null,
      ),
    )
    return (await Promise.all(tries)).filter(Boolean)
  }
  expect(await findWriters(2)).toEqual(Object.keys(people))
  expect(await findWriters(0.9)).toEqual(['newcomer', 'player', 'head', 'upkeep'])
  expect(await findWriters(0.4)).toEqual(['player', 'head', 'upkeep'])
  expect(await findWriters(0.1)).toEqual(['head', 'upkeep'])
})
