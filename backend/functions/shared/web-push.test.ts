/*
 * Checks the encryption against a known result, and `push` against a replaced `postOutside`, so
 * nothing is sent. The later tests share that mock and its record of calls.
 */
import { importJWK, jwtVerify } from 'jose'
import { afterAll, expect, it, vi } from 'vitest'
import { encryptFor, push } from './web-push.ts'

/**
 * Vitest lifts vi.mock above the imports, so the function its factory returns has to be created
 * just as early.
 */
const postOutside = vi.hoisted(() => vi.fn())
vi.mock('./outside.ts', () => ({ postOutside }))
afterAll(() => {
  vi.unstubAllEnvs()
})

const device = {
  p256dh: 'BCVxsr7N_eNgVRqvHtD0zTZsEc6-VV-JvLexhqUzORcxaOzi6-AYWXvTBHm4bjyPjs7Vd8pZGH6SRpkNtoIAiw4',
  auth: 'BTBZMqHH6r4Tts7J_aSIgg',
}

/** The worked example of the web push encryption standard (RFC 8291). */
it('encrypts a message as browsers expect it', () => {
  // Salt and sender key are fixed, as the sealed bytes depend on both and couldn't be compared
  // otherwise.
  const salt = Buffer.from('DGv6ra1nlYgDCS1FRnbzlw', 'base64url')
  const senderKey = Buffer.from('yfWPiYE-n46HLnH0KqZOF1fJJU3MYrct3AELtAQ-oRw', 'base64url')
  const sealed = encryptFor(device, 'When I grow up, I want to be a watermelon', salt, senderKey)
  expect(sealed.toString('base64url')).toBe(
    'DGv6ra1nlYgDCS1FRnbzlwAAEABBBP4z9KsN6nGRTbVYI_c7VJSPQTBtkgcy27mlmlMoZIIgDll6e3vCYLocInmYWAmS6TlzAC8w' +
      'EqKK6PBru3jl7A_yl95bQpu6cVPTpK4Mqgkf1CXztLVBSt2Ks3oZwbuwXPXLWyouBWLVWGNWQexSgSxsj_Qulcy4a-fN',
  )
})

it('says how long it is worth reading, and who sends it, which the public key proves', async () => {
  const publicKey = 'BP4z9KsN6nGRTbVYI_c7VJSPQTBtkgcy27mlmlMoZIIgDll6e3vCYLocInmYWAmS6TlzAC8wEqKK6PBru3jl7A8'
  vi.stubEnv('VAPID_PUBLIC_KEY', publicKey)
  vi.stubEnv('VAPID_PRIVATE_KEY', 'yfWPiYE-n46HLnH0KqZOF1fJJU3MYrct3AELtAQ-oRw')
  postOutside.mockResolvedValue(201)
  expect(await push({ ...device, endpoint: 'https://push.example/device' }, 'Турнир', 60)).toBe('sent')
  const { authorization, ttl } = postOutside.mock.calls[0]?.[1].headers ?? {}
  expect(ttl).toBe('60')
  const [, token = '', key = ''] = /^vapid t=(.+), k=(.+)$/.exec(authorization) ?? []
  expect(key).toBe(publicKey)
  const point = Buffer.from(key, 'base64url')
  // The key is an uncompressed P-256 point: one leading byte, then 32 bytes of x and 32 of y,
  // which a JWK wants separately.
  const [x, y] = [point.subarray(1, 33), point.subarray(33)].map((part) => part.toString('base64url'))
  const known = await importJWK({ kty: 'EC', crv: 'P-256', x, y }, 'ES256')
  // This fails unless the private key belongs to the public one. The audience is the origin of the
  // endpoint, without "/device".
  const { payload } = await jwtVerify(token, known, { audience: 'https://push.example' })
  expect(payload.sub).toMatch(/^mailto:/)
})

// Plain http, a port of its own, and loopback addresses of both IP versions.
it.each(['http://push.example/', 'https://push.example:5432/', 'https://127.0.0.1/', 'https://[::1]/'])(
  'takes %s for no push service',
  async (endpoint) => {
    // The test before has left a call on the shared mock, which would make the last expectation
    // fail.
    postOutside.mockClear()
    expect(await push({ ...device, endpoint }, 'Турнир', 60)).toBe('gone')
    expect(postOutside).not.toHaveBeenCalled()
  },
)
