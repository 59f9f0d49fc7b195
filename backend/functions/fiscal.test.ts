/*
 * Runs the two receipt functions against a small local server that sends each request's body back,
 * so the test sees both what the functions send and what they let through to the caller.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, expect, it, vi } from 'vitest'
import { startTestBackend } from '../server/testing.ts'

const kit = await startTestBackend()
const echo = createServer((request, response) => request.pipe(response.writeHead(200)))
await new Promise<void>((opened) => echo.listen(0, '127.0.0.1', opened))
vi.stubEnv('FISCAL_SERVICE_URL', `http://127.0.0.1:${(echo.address() as AddressInfo).port}`)
afterAll(async () => {
  vi.unstubAllEnvs()
  await kit.close()
})

it('uses the stored keys of the receipt service, and keeps them even where the service repeats them', async () => {
  // The quotes and the line break are escaped in JSON, so a search for the plain key would miss it
  // in the echoed text.
  await kit.clients.admin.from('cms_integrations').insert({
    integration_name: 'orange_data',
    integration_type: 'fiscal',
    api_keys: { api_key: 'stored "key"', sign_key: 'sign\nlines' },
  })
  const admin = await kit.signIn('admin')
  const call = async (name: string) => {
    const { data, response } = await admin.functions.invoke(name, { body: { inn: '7700' } })
    return data ?? response?.json()
  }
  expect(await call('orange-data-test')).toMatchObject({
    success: true,
    response: { action: 'test', inn: '7700', api_key: '***', sign_key: '***' },
  })
  expect(await call('orange-data-receipt')).toEqual({ success: true })
  // `close` only stops new connections; those kept alive have to be cut too, or the last call
  // might still be answered.
  echo.close()
  echo.closeAllConnections()
  expect(await call('orange-data-receipt')).toEqual({ success: false, error: 'Служба чеков не отвечает' })
})
