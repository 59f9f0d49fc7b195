/*
 * Reads a club's outstanding documents as one cached query, under a key that the consent page also
 * uses to reload them.
 */
import { useQuery } from '@tanstack/react-query'
import type { ClubRecord } from '@/club/club.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useAuth } from '@/core/session/session.tsx'
import { unwrap } from '@/core/writing/write.ts'

/** The club's documents in force whose present wording this account has not accepted. */
const readMissing = (clubId: string) => unwrap(backendClient.rpc('missing_consents', { p_clan_id: clubId }))

export type LegalDocument = Awaited<ReturnType<typeof readMissing>>[number]

export const missingConsentsKey = (clubId: string) => ['club', clubId, 'missing consents']

export type ClubWithDocuments = Pick<ClubRecord, 'id' | 'name' | 'require_legal_consent'>

export function useMissingConsents({ id, require_legal_consent }: ClubWithDocuments) {
  const { user } = useAuth()
  // The account's id is part of the key, so accounts don't share a cached list. The key without it
  // remains a prefix, which React Query matches by default when invalidating.
  return useQuery({
    queryKey: [...missingConsentsKey(id), user?.id],
    queryFn: () => readMissing(id),
    enabled: require_legal_consent && Boolean(user),
    refetchOnWindowFocus: false,
    retry: 2,
  })
}
