/*
 * Finds out which club the current host stands for, from its subdomain or its own domain. A club
 * already kept on the device answers at once; otherwise the server is asked a single time, and a
 * failure goes to the caller together with `retry`.
 */
import { useQuery } from '@tanstack/react-query'
import { findKeptClub } from '@/club/club.ts'
import { clubOfHost, hostKey } from '@/club/served-club.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { getClubSubdomain, getCustomDomain } from '@/core/site/site-mode.ts'
import { unwrap } from '@/core/writing/write.ts'

const TIME_LIMIT_MS = 8000

async function findClub(host: ReturnType<typeof clubOfHost>): Promise<string | null> {
  // A server that stays silent for eight seconds becomes an error, so the visitor doesn't wait
  // without end.
  const asked = backendClient.rpc('open_club', host).abortSignal(AbortSignal.timeout(TIME_LIMIT_MS))
  const club = (await unwrap(asked)) as { id: string } | null
  // An unknown host gives null, since React Query takes undefined for a failed query.
  return club?.id ?? null
}

/** The club that this host belongs to. */
export function useClubDomainLookup() {
  const subdomain = getClubSubdomain(location)
  const customDomain = getCustomDomain(location)
  const host = clubOfHost(subdomain, customDomain)
  const { data, isPending, error, refetch } = useQuery({
    queryKey: hostKey(host),
    queryFn: () => findClub(host),
    enabled: Boolean(subdomain || customDomain),
    // A kept club counts as fetched data, and with endless `staleTime` it isn't asked for again on
    // mounting. Where none is found, undefined leaves the query pending and the server is asked.
    initialData: () =>
      findKeptClub((club) => (subdomain ? club.subdomain === subdomain : club.custom_domain === customDomain))
        ?.data.id,
    staleTime: Number.POSITIVE_INFINITY,
    retry: false,
    // Without a connection the visitor is to be told so, not to wait for it.
    networkMode: 'always',
  })
  return {
    clubId: data ?? null,
    subdomain,
    customDomain,
    loading: isPending,
    error,
    retry: refetch,
  }
}
