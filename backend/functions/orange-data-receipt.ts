import { needAdministrator } from './shared/directors.ts'
import { askFiscalService, NO_FISCAL_SERVICE, readFiscalSettings } from './shared/fiscal.ts'
import { readJson, refuse, reply } from './shared/reply.ts'

/** Registers a receipt with the stored settings. */
export default async function sendFiscalReceipt(request: Request): Promise<Response> {
  const caller = await needAdministrator(request)
  if (caller instanceof Response) return caller
  const { amount, email, tax_system, test_mode, items } = await readJson(request)
  const { config, keys } = await readFiscalSettings()
  const receipt = { amount, email, tax_system, test_mode, items }
  const told = await askFiscalService({ action: 'receipt', ...config, ...keys, ...receipt })
  if (!told) return refuse(400, NO_FISCAL_SERVICE)
  if (!told.ok) return refuse(502, 'Служба чеков отказала')
  return reply({ success: true, response: told.answer })
}
