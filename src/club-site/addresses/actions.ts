import { backendClient } from '@/core/backend/backend-client.ts'
import { callFunction } from '@/core/backend/call-function.ts'
import { createLogger } from '@/core/logger.ts'
import { toSentDomain } from '@/core/site/domain-name.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'

const log = createLogger('ClubAddresses')

type Order =
  | { action: 'create' | 'delete'; subdomain: string }
  | { action: 'verify-dns' | 'add-custom-domain'; domain: string }
  | { action: 'remove-custom-domain' }

interface Answer {
  success?: boolean
  valid?: boolean
  message?: string
  errors?: unknown
}

/** Asks the service that looks after host names and their certificates. */
const callDomainService = (clubId: string, order: Order) =>
  callFunction<Answer>('dokploy-domain', { ...order, clubId })

/** What became of the addresses: the name is stored in any case. */
export type Outcome = 'ready' | 'by hand' | 'unknown'

/** Stores the name, then has its addresses made and the earlier ones taken away. */
export async function saveSubdomain(clubId: string, before: string, next: string): Promise<Outcome> {
  const address = { p_clan_id: clubId, p_subdomain: next || undefined }
  if (!(await unwrap(backendClient.rpc('set_club_address', address))))
    throw new Refused('Этот поддомен уже занят')
  if (before && before !== next)
    await callDomainService(clubId, { action: 'delete', subdomain: before }).catch((error) =>
      log.warn('Failed to delete old domains:', error),
    )
  if (!next) return 'ready'
  try {
    const { success, errors } = await callDomainService(clubId, { action: 'create', subdomain: next })
    if (success) return 'ready'
    log.warn('Domain creation issues:', errors)
    return 'by hand'
  } catch (error) {
    log.warn('Domain creation failed:', error)
    return 'unknown'
  }
}

export const verifyDns = (clubId: string, domain: string) =>
  callDomainService(clubId, { action: 'verify-dns', domain })

export const connectDomain = (clubId: string, domain: string) =>
  callDomainService(clubId, { action: 'add-custom-domain', domain })

export const disconnectDomain = (clubId: string) =>
  callDomainService(clubId, { action: 'remove-custom-domain' })

const LONGEST_ANSWER_MS = 8000

/** Whether browsers come to the site by this domain: its certificate may still be missing. */
export const opensSafely = (domain: string) =>
  fetch(`https://${toSentDomain(domain)}/health`, {
    mode: 'no-cors',
    signal: AbortSignal.timeout(LONGEST_ANSWER_MS),
  }).then(
    () => true,
    () => false,
  )
