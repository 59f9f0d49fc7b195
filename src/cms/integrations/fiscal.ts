import { backendClient } from '@/core/backend/backend-client.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { callFunction } from '@/core/backend/call-function.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import type { CmsIntegration } from './integrations.ts'

export const FISCAL_KEY = ['integrations', 'orange_data']

/** What stands on every receipt, and how receipts are sent. */
const FISCAL_DEFAULTS = {
  inn: '',
  group: '',
  organization_name: '',
  organization_address: '',
  organization_email: '',
  organization_phone: '',
  tax_system: 'usn_income',
  cashier_name: '',
  cashier_inn: '',
  auto_fiscalization: true,
  test_mode: true,
  webhook_url: '',
}

export const TAX_SYSTEMS = [
  { value: 'osn', label: 'ОСН - Общая система налогообложения' },
  { value: 'usn_income', label: 'УСН доходы' },
  { value: 'usn_income_outcome', label: 'УСН доходы минус расходы' },
  { value: 'envd', label: 'ЕНВД' },
  { value: 'esn', label: 'ЕСН' },
  { value: 'patent', label: 'Патентная система' },
]

export const useFiscal = () =>
  useLiveQuery({
    queryKey: FISCAL_KEY,
    queryFn: () =>
      unwrap(
        backendClient
          .from('cms_integrations')
          .select('config, api_keys, is_active')
          .eq('integration_name', 'orange_data')
          .maybeSingle(),
      ),
    follows: 'integrations:fiscal:record',
  })

export type StoredFiscal = Pick<CmsIntegration, 'config' | 'api_keys' | 'is_active'> | null

/** The form's values: keys are typed anew, never shown. */
export const valuesOfFiscal = (stored: StoredFiscal) => ({
  ...FISCAL_DEFAULTS,
  ...(stored?.config as Partial<typeof FISCAL_DEFAULTS> | undefined),
  api_key: '',
  sign_key: '',
  enabled: stored?.is_active ?? false,
})

export type FiscalValues = ReturnType<typeof valuesOfFiscal>

export const hasKey = (stored: StoredFiscal, name: 'api_key' | 'sign_key') =>
  Object.hasOwn((stored?.api_keys ?? {}) as object, name)

/** Whether there is an account to ask about, with keys that are typed or stored. */
export const hasKeys = (stored: StoredFiscal, { api_key, sign_key }: FiscalValues) =>
  Boolean((api_key || hasKey(stored, 'api_key')) && (sign_key || hasKey(stored, 'sign_key')))

export interface TestResult {
  success: boolean
  message: string
  /** What the service itself said; missing when it could not be asked. */
  response?: unknown
}

/** What becomes of the receipts of payments, for whoever switches them on. */
export function describeAutomatic({ enabled, test_mode }: FiscalValues, isSelling: boolean | undefined) {
  if (!isSelling) return 'Сейчас алмазы не продаются, поэтому чеков нет.'
  if (!enabled) return 'Сейчас интеграция выключена.'
  return test_mode ? '' : 'Сейчас алмазы выдаются без оплаты, поэтому чеки уходят только в тестовом режиме.'
}

const ACCOUNT = ['api_key', 'sign_key', 'inn', 'group', 'test_mode'] as const

/** Asks the service whether it knows the account, with stored keys where none are typed. */
export const testFiscal = (values: FiscalValues) =>
  callFunction<TestResult>(
    'orange-data-test',
    Object.fromEntries(ACCOUNT.map((name) => [name, values[name]])),
  )

/**
 * An account that the service refuses is not stored, so that the one before goes on working. Answers what still keeps
 * receipts from being registered.
 */
export async function changeFiscal(
  stored: StoredFiscal,
  changes: Partial<FiscalValues>,
  values: FiscalValues,
): Promise<string | null> {
  const isTried = hasKeys(stored, values) && (changes.enabled || ACCOUNT.some((name) => name in changes))
  const { success, message, response } = isTried ? await testFiscal(values) : { success: true, message: '' }
  if (!success && response !== undefined) throw new Refused(message)
  await saveFiscal(values)
  return success ? null : message
}

function saveFiscal({ api_key, sign_key, enabled, ...config }: FiscalValues) {
  const row = {
    integration_name: 'orange_data',
    integration_type: 'fiscal' as const,
    config,
    // An empty one keeps what is stored.
    api_keys: { api_key, sign_key },
    is_active: enabled,
    last_sync: new Date(backendNow()).toISOString(),
  }
  return unwrap(
    backendClient.from('cms_integrations').upsert(row, { onConflict: 'integration_name' }).select('id'),
  )
}
