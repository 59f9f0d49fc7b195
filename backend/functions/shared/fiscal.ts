import { unwrap } from '../../../src/core/writing/write.ts'
import { serviceClient } from './client.ts'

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
  /** As the service gave it, but for the credentials that it repeats. */
  answer?: unknown
}

export async function askFiscalService(
  request: object,
  keys: Readonly<Record<string, string | undefined>>,
): Promise<FiscalAnswer> {
  const address = process.env.FISCAL_SERVICE_URL
  if (!address) return { ok: false, message: 'На сервере не задан адрес службы чеков (FISCAL_SERVICE_URL)' }
  try {
    const response = await fetch(address, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify({ ...request, ...keys }),
      signal: AbortSignal.timeout(LONGEST_ANSWER_MS),
    })
    const answer = readJson(hide(Object.values(keys), await response.text()))
    return response.ok
      ? { ok: true, message: 'Служба чеков приняла запрос', answer }
      : { ok: false, message: 'Служба чеков отказала', answer }
  } catch {
    return { ok: false, message: 'Служба чеков не отвечает' }
  }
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
