import { useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { unwrap } from '@/core/writing/write.ts'

/** Who answers for this installation, as its administrators entered it among the public settings. */
export function useOperator() {
  const { data } = useQuery({
    queryKey: ['operator'],
    queryFn: async () => {
      const rows = await unwrap(
        backendClient
          .from('cms_settings')
          .select('setting_key, setting_value')
          .in('setting_key', ['operator_name', 'operator_contact']),
      )
      return Object.fromEntries(rows.map((row) => [row.setting_key, row.setting_value]))
    },
  })
  return { name: data?.operator_name, contact: data?.operator_contact }
}
