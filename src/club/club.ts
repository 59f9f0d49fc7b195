import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { isUuid } from '@/core/sign-in/club-context.ts'
import { unwrap } from '@/core/writing/write.ts'

const readClub = async (id: string) =>
  unwrap(
    backendClient
      .from('clans')
      .select(
        `id, name, description, logo_url, emblem_id, primary_color, secondary_color, total_rating, is_public,
          subdomain, custom_domain, require_legal_consent`,
      )
      .eq('id', id)
      .maybeSingle(),
  )

/** A club as everybody may know it. */
export type ClubRecord = NonNullable<Awaited<ReturnType<typeof readClub>>>

/** How a club presents itself; null where there is none. */
export const useClubRecord = (clubId: string) =>
  useLiveQuery<ClubRecord | null>({
    queryKey: ['club', clubId, 'record'],
    queryFn: async () => (isUuid(clubId) ? readClub(clubId) : null),
    enabled: Boolean(clubId),
    follows: `club:${clubId}:record`,
  })
