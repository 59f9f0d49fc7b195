import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import type { CmsIntegration } from './integrations.ts'

export const FISCAL_KEY = ['integrations', 'orange_data']

/** What stands on every receipt, and how receipts are sent. */
export const FISCAL_DEFAULTS = {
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

export type FiscalConfig = typeof FISCAL_DEFAULTS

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
  ...(stored?.config as Partial<FiscalConfig> | undefined),
  api_key: '',
  sign_key: '',
  enabled: stored?.is_active ?? false,
})

export type FiscalValues = ReturnType<typeof valuesOfFiscal>

export const hasKey = (stored: StoredFiscal, name: 'api_key' | 'sign_key') =>
  Object.hasOwn((stored?.api_keys ?? {}) as object, name)

export function saveFiscal({ api_key, sign_key, enabled, ...config }: FiscalValues) {
  const row = {
    integration_name: 'orange_data',
    integration_type: 'fiscal' as const,
    config,
    // An empty one keeps what is stored.
    api_keys: { api_key, sign_key },
    is_active: enabled,
    last_sync: new Date().toISOString(),
  }
  return unwrap(
    backendClient.from('cms_integrations').upsert(row, { onConflict: 'integration_name' }).select('id'),
  )
}

/** As receipts will look: none is kept yet. */
export const sampleReceipts = (now: number) => [
  {
    id: '1',
    order: 'order_123',
    amount: 150_000,
    status: 'fiscal' as const,
    document: '12345',
    link: 'https://ofd.ru',
    at: now - 3_600_000,
  },
  { id: '2', order: 'order_124', amount: 300_000, status: 'pending' as const, at: now },
]

export const RECEIPT_STATUSES = {
  fiscal: { label: 'Фискализирован', color: 'live' },
  sent: { label: 'Отправлен', color: 'blue' },
  pending: { label: 'Ожидает', color: 'accent' },
  error: { label: 'Ошибка', color: 'danger' },
}
