import { createSocket } from 'node:dgram'
import type { ResolverOptions } from 'node:dns'
import { createServer } from 'node:net'
import { afterAll, expect, it, vi } from 'vitest'
import { openOutsideService } from '../tests/outside-service.ts'
import { findByName, isOutside, postOutside, postToService, readOutside } from './outside.ts'

/** Names lead into the own network, and whoever asks for a silent one gets no answer. */
const names = createSocket('udp4', (question, { port }) => {
  const end = question.indexOf(0, 12) + 5
  const isForFour = question.readUInt16BE(end - 4) === 1
  if (question.includes('silent') || (question.includes('older') && !isForFour)) return
  const address = Buffer.from([0xc0, 12, 0, 1, 0, 1, 0, 0, 0, 0, 0, 4, 127, 0, 0, 1])
  const head = Buffer.from(question.subarray(0, 12))
  head.set([0x81, 0x80, 0, 1, 0, Number(isForFour), 0, 0, 0, 0], 2)
  names.send(Buffer.concat([head, question.subarray(12, end), ...(isForFour ? [address] : [])]), port)
})
await new Promise<void>((listening) => names.bind(0, '127.0.0.1', listening))
vi.mock('node:dns/promises', async (load) => {
  const real = await load<typeof import('node:dns/promises')>()
  class Resolver extends real.Resolver {
    constructor(options: ResolverOptions) {
      super(options)
      this.setServers([`127.0.0.1:${names.address().port}`])
    }
  }
  return { ...real, Resolver }
})
afterAll(() => names.close())

const parcel = { headers: {}, body: 'news' }

it('makes no connection into the own network, whatever name leads there', async () => {
  const connect = vi.fn()
  const server = createServer(connect)
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening))
  const address = new URL('https://push.example/device')
  address.port = String((server.address() as { port: number }).port)
  await expect(postOutside(address, parcel)).rejects.toMatchObject({
    wasSent: false,
    cause: new Error('push.example is not on the open internet'),
  })
  expect(connect).not.toHaveBeenCalled()
  server.close()
})

it('reaches others while names that came from outside never answer, and those who have moved', async () => {
  const over = vi.fn()
  for (let device = 0; device < 20; device++)
    postOutside(new URL('https://silent.example/device'), { ...parcel, limitMs: 3000 }).catch(over)
  const service = await openOutsideService(({ path }) =>
    path === '/old' ? { status: 301, headers: { location: '/new' } } : path === '/new' ? {} : 'lost',
  )
  const port = new URL(service.url).port
  const post = (place: string) => postToService(new URL(place), { ...parcel, body: '"news"' })
  expect((await post(`http://localhost:${port}/old`)).ok).toBe(true)
  expect(service.asked.at(-1)).toEqual({ path: '/new', body: 'news' })
  // What has left may have arrived.
  await expect(post(`${service.url}/lost`)).rejects.toMatchObject({ wasSent: true })
  service.close()
  await expect(post(service.url)).rejects.toMatchObject({ wasSent: false })
  expect(over).not.toHaveBeenCalled()
})

it('doesn’t wait for name servers that are silent about IPv6', async () => {
  const waiting = vi.fn()
  findByName('silent.example').catch(waiting)
  expect(await findByName('older.example')).toEqual([{ address: '127.0.0.1', family: 4 }])
  expect(waiting).not.toHaveBeenCalled()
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
