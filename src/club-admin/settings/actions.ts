import { backendClient } from '@/core/backend/backend-client.ts'
import type { TablesUpdate } from '@/core/backend/database.types.ts'
import { invokeEdgeFunctionWithRetry } from '@/core/backend/functions.ts'
import { createLogger } from '@/core/logger.ts'
import { changedRows, Refused } from '@/core/writing/write.ts'

const log = createLogger('ClubAdmin')

const TAKEN = { name: 'Клуб с таким названием уже есть', subdomain: 'Этот поддомен уже занят' }

/** Only the owner's change touches the row; a name that another club has is refused in words. */
export async function updateClub(clubId: string, change: TablesUpdate<'clans'>) {
  try {
    await changedRows(backendClient.from('clans').update(change).eq('id', clubId).select('id'))
  } catch (error) {
    if ((error as { code?: string }).code !== '23505') throw error
    throw new Refused('subdomain' in change ? TAKEN.subdomain : TAKEN.name)
  }
}

const callDomainService = (action: 'create' | 'delete', subdomain: string, clubId: string) =>
  invokeEdgeFunctionWithRetry<{ success?: boolean; errors?: unknown }>(
    'dokploy-domain',
    { action, subdomain, clubId },
    0,
  )

/** What became of the addresses: the name is stored in any case. */
export type Addresses = 'ready' | 'by hand' | 'unknown'

/** Stores the name, then has its addresses made and the earlier ones taken away. */
export async function saveSubdomain(clubId: string, before: string, next: string): Promise<Addresses> {
  await updateClub(clubId, { subdomain: next || null })
  if (before && before !== next) {
    const { error } = await callDomainService('delete', before, clubId)
    if (error) log.warn('Failed to delete old domains:', error)
  }
  if (!next) return 'ready'
  const { data, error } = await callDomainService('create', next, clubId)
  if (error && !data) {
    log.warn('Dokploy domain creation failed:', error)
    return 'unknown'
  }
  if (data?.success) return 'ready'
  log.warn('Dokploy domain creation issues:', data?.errors)
  return 'by hand'
}

export const deleteClub = (clubId: string) =>
  changedRows(backendClient.from('clans').delete().eq('id', clubId).select('id'))
