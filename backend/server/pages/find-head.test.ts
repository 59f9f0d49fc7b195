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
