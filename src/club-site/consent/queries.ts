import { useQuery } from '@tanstack/react-query'
import type { ClubRecord } from '@/club/club.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useAuth } from '@/core/session/session.tsx'
import { unwrap } from '@/core/writing/write.ts'

/** The club's documents in force whose present wording this account has not accepted. */
async function readMissing(clubId: string, accountId: string) {
  const [documents, accepted] = await Promise.all([
    unwrap(
      backendClient
        .from('clan_legal_documents')
        .select('id, doc_type, content_md, version')
        .eq('clan_id', clubId)
        .eq('is_active', true)
        .order('doc_type'),
    ),
    unwrap(
      backendClient
        .from('consent_records')
        .select('doc_type, doc_version')
        .eq('clan_id', clubId)
        .eq('user_id', accountId),
    ),
  ])
  return documents.filter(
    ({ doc_type, version }) =>
      !accepted.some((one) => one.doc_type === doc_type && one.doc_version === version),
  )
}

export type LegalDocument = Awaited<ReturnType<typeof readMissing>>[number]

export const missingConsentsKey = (clubId: string) => ['club', clubId, 'missing consents']

export function useMissingConsents({ id, require_legal_consent }: ClubRecord) {
  const { user } = useAuth()
  return useQuery({
    queryKey: [...missingConsentsKey(id), user?.id],
    queryFn: () => readMissing(id, user?.id ?? ''),
    enabled: require_legal_consent && Boolean(user),
    refetchOnWindowFocus: false,
    retry: 2,
  })
}
