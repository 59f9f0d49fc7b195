import { useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { unwrap } from '@/core/writing/write.ts'

/** How a club presents itself. */
export const useClubRecord = (clubId: string) =>
  useQuery({
    queryKey: ['club', clubId],
    queryFn: () =>
      unwrap(
        backendClient
          .from('clans')
          .select('id, name, description, logo_url, primary_color, is_public')
          .eq('id', clubId)
          .single(),
      ),
  })
