import { backendClient } from '@/core/backend/backend-client.ts'
import type { TablesUpdate } from '@/core/backend/database.types.ts'
import { changedRows, Refused } from '@/core/writing/write.ts'

/** Refused in words when the caller may not change the club, or when another club has the name. */
export async function updateClub(clubId: string, change: TablesUpdate<'clans'>) {
  try {
    await changedRows(backendClient.from('clans').update(change).eq('id', clubId))
  } catch (error) {
    if ((error as { code?: string }).code !== '23505') throw error
    throw new Refused('Клуб с таким названием уже есть')
  }
}
