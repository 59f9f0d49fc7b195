import { createServer } from 'node:net'
import { expect, it, vi } from 'vitest'
import { isOutside, postOutside, readOutside } from './outside.ts'

const found = vi.hoisted(() => [{ address: '127.0.0.1', family: 4 }])
vi.mock('node:dns', () => ({
  lookup: (_host: string, _options: object, done: (error: null, addresses: typeof found) => void) =>
    done(null, found),
}))

it('makes no connection into the own network, whatever name leads there', async () => {
  const connect = vi.fn()
  const server = createServer(connect)
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening))
  const address = new URL('https://push.example/device')
  address.port = String((server.address() as { port: number }).port)
  const parcel = { headers: {}, body: Buffer.from('') }
  await expect(postOutside(address, parcel)).rejects.toThrow('push.example is not on the open internet')
  expect(connect).not.toHaveBeenCalled()
  server.close()
})

it.each([
  'http://name.example/logo.png',
  'http://127.0.0.1/',
  'https://[::ffff:10.0.0.1]/',
  'http://2130706433/',
  'http://1.1.1.1:5432/',
  'file:///etc/passwd',
])('reads nothing from %s', async (address) => {
  await expect(readOutside(new URL(address), 1000)).rejects.toThrow(/open internet|address of a page/)
})

it.each([
  ['1.1.1.1', 4, true],
  ['172.32.0.1', 4, true],
  ['2a00:1450:4010::8a', 6, true],
  ['172.31.255.255', 4, false],
  ['169.254.169.254', 4, false],
  ['::1', 6, false],
  ['::ffff:10.0.0.1', 6, false],
  ['fd00::1', 6, false],
])('%s (IPv%i) is outside: %s', (address, family, expected) => {
  expect(isOutside(address, family)).toBe(expected)
})
