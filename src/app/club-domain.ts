import { useQuery } from '@tanstack/react-query'
import { findKeptClub } from '@/club/club.ts'
import { clubOfHost, hostKey } from '@/club/served-club.ts'
import { fetchBackend } from '@/core/backend/fetch-backend.ts'
import { buildRestHeaders, timeoutSignal } from '@/core/backend/rest.ts'
import { createLogger } from '@/core/logger.ts'
import { BACKEND_ANON_KEY, BACKEND_URL } from '@/core/site/settings.ts'
import { getClubSubdomain, getCustomDomain } from '@/core/site/site-mode.ts'

const log = createLogger('SubdomainClub')

const TIME_LIMIT_MS = 8000

/** Asked before anybody is signed in, so it goes past the client. */
async function findClub(host: ReturnType<typeof clubOfHost>): Promise<string | null> {
  try {
    const response = await fetchBackend(`${BACKEND_URL}/rest/v1/rpc/open_club`, {
      method: 'POST',
      headers: buildRestHeaders(BACKEND_ANON_KEY),
      body: JSON.stringify(host),
      signal: timeoutSignal(TIME_LIMIT_MS),
    })
    if (!response.ok) throw new Error(`HTTP ${response.status}`)
    return (await response.json())?.id ?? null
  } catch (error) {
    log.error('Resolve error:', error)
    throw error
  }
}

/** The club that this host belongs to. */
export function useClubDomainLookup() {
  const subdomain = getClubSubdomain()
  const customDomain = getCustomDomain()
  const host = clubOfHost(subdomain, customDomain)
  const { data, isPending, isError, refetch } = useQuery({
    queryKey: hostKey(host),
    queryFn: () => findClub(host),
    enabled: Boolean(subdomain || customDomain),
    initialData: () =>
      findKeptClub((club) => (subdomain ? club.subdomain === subdomain : club.custom_domain === customDomain))
        ?.data.id,
    staleTime: Number.POSITIVE_INFINITY,
    retry: false,
    // Without a connection the visitor is to be told so, not to wait for it.
    networkMode: 'always',
  })
  const notFound = data === null ? 'club_not_found' : null
  return {
    clubId: data ?? null,
    subdomain,
    customDomain,
    loading: isPending,
    error: isError ? 'resolve_failed' : notFound,
    retry: refetch,
  }
}
