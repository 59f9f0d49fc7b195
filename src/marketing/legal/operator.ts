import { useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { unwrap } from '@/core/writing/write.ts'

/** Who answers for this installation; in the settings each has `operator_` before its name. */
const DETAILS = [
  'name',
  'inn',
  'ogrn',
  'address',
  /** With the bank's name. */
  'account',
  'correspondent_account',
  'bik',
  'phone',
  'email',
  'site',
  /** Of one entry, in figures and words. */
  'price',
] as const

export type Operator = Partial<Record<(typeof DETAILS)[number], string>>

export const OPERATOR = 'operator_'

/** The operator's details, as administrators have entered them in the public settings. */
export function useOperator() {
  const { data, isLoading, failureCount } = useQuery({
    queryKey: ['operator'],
    queryFn: async (): Promise<Operator> => {
      const rows = await unwrap(
        backendClient
          .from('cms_settings')
          .select('setting_key, setting_value')
          .in(
            'setting_key',
            DETAILS.map((detail) => OPERATOR + detail),
          ),
      )
      return Object.fromEntries(
        rows.map((row) => [row.setting_key.slice(OPERATOR.length), row.setting_value]),
      )
    },
  })
  // After a first failure the documents are shown without his details.
  return { operator: data ?? {}, isRead: Boolean(data), isWaiting: isLoading && !failureCount }
}

/** «Иванов Иван Иванович (ИНН …, ОГРН …)», as far as it is known. */
export function introduceOperator({ name = '', inn, ogrn }: Operator): string {
  const numbers = [inn && `ИНН ${inn}`, ogrn && `ОГРН ${ogrn}`].filter(Boolean).join(', ')
  return [name, numbers && `(${numbers})`].filter(Boolean).join(' ')
}
