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

/** Null where this server knows no such service. Its answer is given as it came. */
export async function askFiscalService(request: object): Promise<{ ok: boolean; answer: unknown } | null> {
  const address = process.env.FISCAL_SERVICE_URL
  if (!address) return null
  const response = await fetch(address, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(request),
    signal: AbortSignal.timeout(LONGEST_ANSWER_MS),
  })
  const text = await response.text()
  return { ok: response.ok, answer: readJson(text) }
}

function readJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text.slice(0, 1000)
  }
}

export const NO_FISCAL_SERVICE = 'На сервере не задан адрес службы чеков (FISCAL_SERVICE_URL)'
