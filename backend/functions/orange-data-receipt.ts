import { needAdministrator } from './shared/directors.ts'
import { askFiscalService, readFiscalSettings } from './shared/fiscal.ts'
import { readJson, refuse, reply } from './shared/reply.ts'

/** Registers a receipt with the stored settings. */
export default async function sendFiscalReceipt(request: Request): Promise<Response> {
  const caller = await needAdministrator(request)
  if (caller instanceof Response) return caller
  const { amount, email, tax_system, test_mode, items } = await readJson(request)
  const { config, keys } = await readFiscalSettings()
  const receipt = { ...config, amount, email, tax_system, test_mode, items, action: 'receipt' }
  const { ok, message } = await askFiscalService(receipt, keys)
  return ok ? reply({ success: true }) : refuse(502, message)
}
