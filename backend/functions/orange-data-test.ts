/*
 * Sends the fiscal service a test request for an administrator and returns its raw answer along
 * with the outcome.
 */
import { askFiscalService, readFiscalSettings } from './shared/fiscal.ts'
import { readJson, reply, text } from './shared/reply.ts'
import { needAdministrator } from './shared/rights.ts'

/** Whether the service that registers receipts knows the platform by these credentials, typed or stored. */
export default async function testFiscalService(request: Request): Promise<Response> {
  const caller = await needAdministrator(request)
  if (caller instanceof Response) return caller
  const { api_key, sign_key, inn, group, test_mode } = await readJson(request)
  const { keys } = await readFiscalSettings()
  // Each key falls back by itself, so a typed `api_key` can be tried with the stored `sign_key`;
  // `inn` and `group` come only from the request.
  const { ok, message, answer } = await askFiscalService(
    { action: 'test', inn, group, test_mode },
    { api_key: text(api_key) || keys.api_key, sign_key: text(sign_key) || keys.sign_key },
  )
  return reply({ success: ok, message, response: answer })
}
