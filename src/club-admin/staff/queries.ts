import { useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend-client.ts'
import { unwrap } from '@/core/write.ts'

export const roleOffersKey = ['club staff', 'offers']

const readRoleOffers = (accountId: string) =>
  unwrap(
    backendClient
      .from('club_staff')
      .select('role, club:clans(id, name), player:players!inner()')
      .eq('player.auth_id', accountId)
      .eq('is_active', true)
      .is('accepted_at', null)
      .order('created_at'),
  )

/** Clubs that have named the person to their staff and wait for his answer. */
export const useRoleOffers = (accountId: string | undefined) =>
  useQuery({
    queryKey: [...roleOffersKey, accountId],
    queryFn: () => readRoleOffers(accountId ?? ''),
    enabled: Boolean(accountId),
  })
