import { expect, it, vi } from 'vitest'

vi.mock('./store.ts', () => ({ OfflineStore: {} }))
const { toKeptData } = await import('./readings.ts')

it.each([
  [
    [{ chips: 500, player: { name: 'Анна', phone: '+7 900 000-00-00' } }],
    [{ chips: 500, player: { name: 'Анна', phone: null } }],
  ],
  [
    { name: 'Полночь', telegram_bot_token: 'a:b' },
    { name: 'Полночь', telegram_bot_token: null },
  ],
  [undefined, null],
])('keeps on the device what others may see there', (data, kept) => {
  expect(JSON.parse(toKeptData(data) ?? 'null')).toEqual(kept)
})
