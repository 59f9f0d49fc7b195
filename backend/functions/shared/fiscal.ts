import { unwrap } from '../../../src/core/writing/write.ts'
import { serviceClient } from './client.ts'
import { postToService } from './outside.ts'

const LONGEST_ANSWER_MS = 15_000

/** The settings of the service that registers receipts, its credentials too. */
export async function readFiscalSettings() {
  const stored = await unwrap(
    serviceClient()
      .from('cms_integrations')
      .select('config, keys:cms_integration_keys(api_keys)')
      .eq('integration_name', 'orange_data')
      .maybeSingle(),
  )
  const { api_keys } = [stored?.keys].flat()[0] ?? {}
  return {
    config: (stored?.config ?? {}) as Record<string, unknown>,
    keys: (api_keys ?? {}) as Record<string, string>,
  }
}

interface FiscalAnswer {
  ok: boolean
  /** For whoever pressed the button. */
  message: string
  /** As the service gave it, but for the credentials that it repeats; missing where it gave none. */
  answer?: unknown
}

/** Done is only what the service itself calls a success. */
export async function askFiscalService(
  request: object,
  keys: Readonly<Record<string, string | undefined>>,
): Promise<FiscalAnswer> {
  const address = process.env.FISCAL_SERVICE_URL
  if (!address) return { ok: false, message: 'На сервере не задан адрес службы чеков (FISCAL_SERVICE_URL)' }
  try {
    const response = await postToService(new URL(address), {
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify({ ...request, ...keys }),
      limitMs: LONGEST_ANSWER_MS,
    })
    // It says nothing about the receipt.
    if (response.status >= 500 || response.status === 429)
      return { ok: false, message: `Служба чеков не справилась с запросом (${response.status})` }
    const answer = readJson(hide(Object.values(keys), await response.text()))
    return response.ok && fieldOf(answer, 'success') === true
      ? { ok: true, message: 'Служба чеков приняла запрос', answer }
      : { ok: false, message: `Служба чеков отказала: ${reasonOf(answer)}`, answer }
  } catch {
    return { ok: false, message: 'Служба чеков не отвечает' }
  }
}

export interface Receipt {
  /** The same each time it is sent. */
  id: string
  /** In kopecks, like its items' prices. */
  amount: unknown
  email: unknown
  test_mode: unknown
  tax_system?: unknown
  items: unknown
}

/** Registers a receipt, with the stored settings. */
export async function sendReceipt(receipt: Receipt): Promise<FiscalAnswer> {
  const { config, keys } = await readFiscalSettings()
  return askFiscalService({ ...config, ...receipt, action: 'receipt' }, keys)
}

export const fieldOf = (answer: unknown, name: string): unknown =>
  answer && typeof answer === 'object' ? (answer as Record<string, unknown>)[name] : undefined

function reasonOf(answer: unknown): string {
  const reason = fieldOf(answer, 'message') ?? answer
  return (typeof reason === 'string' ? reason : JSON.stringify(reason)).slice(0, 300)
}

const hide = (secrets: readonly (string | undefined)[], text: string) =>
  secrets.reduce<string>(
    (told, secret) => (secret ? told.replaceAll(JSON.stringify(secret).slice(1, -1), '***') : told),
    text,
  )

function readJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text.slice(0, 1000)
  }
}
