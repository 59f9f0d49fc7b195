import { expect, it, vi } from 'vitest'

vi.mock('./store.ts', () => ({ OfflineStore: {} }))
const { toKeptData } = await import('./readings.ts')

it.each([
  ['entries with their players', [{ chips: 500, player: { name: 'Анна', email: null } }], true],
  ['somebody’s telephone', [{ player: { name: 'Анна', phone: '+7 900 000-00-00' } }], false],
  ['a secret of the club', { telegram_bot_token: 'a:b' }, false],
  ['nothing', undefined, false],
])('keeps on the device what others may see there: %s', (_, data, isKept) => {
  expect(toKeptData(data)).toBe(isKept ? JSON.stringify(data) : null)
})
