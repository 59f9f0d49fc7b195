/*
 * Asks the functions service directly, with no server in between, and checks its three refusals:
 * 404, 401 and 500.
 */
import { expect, it, vi } from 'vitest'
import { createFunctionsService } from './service.ts'

it('runs functions only, and keeps the reason of a failure to itself', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.stubEnv('BACKEND_URL', '')
  const service = createFunctionsService()
  const ask = (path: string, headers: Record<string, string> = { authorization: 'Bearer key' }) =>
    service({
      method: 'POST',
      path,
      query: new URLSearchParams(),
      headers,
      body: Buffer.from('{"club_id":"1"}'),
      caller: { role: 'anon', claims: {} },
      peer: '127.0.0.1',
      origin: 'http://localhost',
      isGone: () => false,
      insistOnDisk: async () => {},
    })
  // The path arrives still encoded, so `..%2fserver%2fmain` has no slash to split at, and the dot
  // in `director-functions.test` keeps that file out of the pattern.
  for (const path of ['nothing', 'shared', 'director-functions.test', '..%2fserver%2fmain', ''])
    expect((await ask(path)).status).toBe(404)
  expect((await ask('get-bot-info', {})).status).toBe(401)
  // Without a backend to ask, this one fails.
  expect(await ask('get-bot-info')).toMatchObject({
    status: 500,
    body: '{"code":"500","message":"The function failed"}',
  })
  // Seven requests, one line: the 404 and 401 answers return before anything is logged.
  expect(logged).toHaveBeenCalledOnce()
  vi.unstubAllEnvs()
})
