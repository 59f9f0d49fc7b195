import { needAdministrator } from './shared/directors.ts'
import { askFiscalService, NO_FISCAL_SERVICE, readFiscalSettings } from './shared/fiscal.ts'
import { readJson, reply, text } from './shared/reply.ts'

/** Whether the service that registers receipts knows the platform by these credentials, typed or stored. */
export default async function testFiscalService(request: Request): Promise<Response> {
  const caller = await needAdministrator(request)
  if (caller instanceof Response) return caller
  const { api_key, sign_key, inn, group, test_mode } = await readJson(request)
  const { keys } = await readFiscalSettings()
  try {
    const told = await askFiscalService({
      action: 'test',
      api_key: text(api_key) || keys.api_key,
      sign_key: text(sign_key) || keys.sign_key,
      inn,
      group,
      test_mode,
    })
    if (!told) return reply({ success: false, message: NO_FISCAL_SERVICE })
    const message = told.ok ? 'Служба чеков приняла ключи' : 'Служба чеков отказала'
    return reply({ success: told.ok, message, response: told.answer })
  } catch {
    return reply({ success: false, message: 'Служба чеков не отвечает' })
  }
}
