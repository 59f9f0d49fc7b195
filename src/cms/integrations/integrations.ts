/*
 * Reads and writes the integration records, and holds the types and templates that the manager
 * offers for them. The query follows live changes of each listed type, and the three writes go
 * through `changedRows`. `describeStatus` turns a record and the current time into a badge,
 * judging only by the activity flag and the time of the last check.
 */
import { Bell, Bot, CreditCard, type LucideIcon, Wallet, Webhook } from 'lucide-react'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Json, Tables, TablesInsert } from '@/core/backend/database.types.ts'
import type { Subject } from '@/core/reading/live-changes.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { changedRows, unwrap } from '@/core/writing/write.ts'

/** A connection to an outside service. Of its credentials only the names can be read. */
export type CmsIntegration = Tables<'cms_integrations'>

/**
 * Also the beginning of the fiscal settings' key, so reloading by prefix, as TanStack Query
 * matches by default, reaches those too.
 */
export const INTEGRATIONS_KEY = ['integrations']

/**
 * `INTEGRATION_TYPES` is declared further down, which works because it is read when the hook is
 * called, after the module has loaded. Each type gives one subject, such as
 * `integrations:bot:record`; a new type is followed once it is in that list.
 */
export const useIntegrations = () =>
  useLiveQuery({
    queryKey: INTEGRATIONS_KEY,
    queryFn: () =>
      unwrap(
        backendClient
          .from('cms_integrations')
          .select('*')
          .order('integration_type')
          .order('integration_name'),
      ),
    follows: INTEGRATION_TYPES.map(({ value }): Subject => `integrations:${value}:record`),
  })

/**
 * An upsert, so a row whose id already exists is updated rather than rejected as a duplicate.
 */
export const addIntegration = (row: TablesInsert<'cms_integrations'>) =>
  changedRows(backendClient.from('cms_integrations').upsert(row))

/**
 * Columns missing from `changes` keep their stored values.
 */
export const changeIntegration = (id: string, changes: Partial<CmsIntegration>) =>
  changedRows(backendClient.from('cms_integrations').update(changes).eq('id', id))

export const deleteIntegration = (id: string) =>
  changedRows(backendClient.from('cms_integrations').delete().eq('id', id))

interface IntegrationType {
  value: CmsIntegration['integration_type']
  label: string
  icon: LucideIcon
}

/**
 * The order here is the order of the tabs and of the form's choices.
 */
export const INTEGRATION_TYPES: readonly IntegrationType[] = [
  { value: 'bot', label: 'Telegram Бот', icon: Bot },
  { value: 'payment', label: 'Платежная система', icon: CreditCard },
  { value: 'notification', label: 'Уведомления', icon: Bell },
  { value: 'webhook', label: 'Webhook', icon: Webhook },
]

interface Template {
  button: string
  icon: LucideIcon
  name: string
  type: IntegrationType['value']
  config: { [setting: string]: Json }
  /** What the service wants to be known by. */
  keys: readonly string[]
}

/**
 * `button` and `icon` serve only the quick button; the rest becomes the form's defaults. Names
 * should stay distinct, since the manager keys the new form by them.
 */
export const INTEGRATION_TEMPLATES: readonly Template[] = [
  {
    button: 'Telegram Бот',
    icon: Bot,
    name: 'Telegram Бот',
    type: 'bot',
    config: { auto_notifications: true, tournament_updates: true, registration_notifications: true },
    keys: ['bot_token', 'webhook_url', 'chat_id'],
  },
  {
    button: 'Stripe',
    icon: CreditCard,
    name: 'Stripe Платежи',
    type: 'payment',
    config: { currency: 'RUB', auto_receipts: true, test_mode: true },
    keys: ['public_key', 'secret_key', 'webhook_secret'],
  },
  {
    button: 'ЮKassa',
    icon: Wallet,
    name: 'ЮKassa',
    type: 'payment',
    config: { currency: 'RUB', auto_capture: true, test_mode: true },
    keys: ['shop_id', 'secret_key'],
  },
]

const HOUR_MS = 3_600_000
const DAY_H = 24

/** How sure one can be that it works. */
export function describeStatus({ is_active, last_sync }: CmsIntegration, now: number) {
  // Inactivity is tested first, so a recent check never makes a disabled record look live.
  if (!is_active) return { color: 'danger', text: 'Неактивна' }
  if (!last_sync) return { color: 'gray', text: 'Не проверена' }
  // An unreadable date gives NaN, which fails both comparisons below and ends as "needs a check".
  // A time slightly ahead of `now` gives a negative number and counts as fresh.
  const hours = (now - Date.parse(last_sync)) / HOUR_MS
  if (hours < 1) return { color: 'live', text: 'Активна' }
  // Covers 1 up to but not including 24 hours. Rounding is for display only: 1.4 shows 1, and 23.6
  // shows 24 though it is still within the day.
  if (hours < DAY_H) return { color: 'accent', text: `Проверена ${Math.round(hours)}ч назад` }
  return { color: 'warning', text: 'Требует проверки' }
}
