/*
 * Deletes a club's row in `clans` by id, checked through changedRows.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import { changedRows } from '@/core/writing/write.ts'

export const deleteClub = (clubId: string) =>
  changedRows(backendClient.from('clans').delete().eq('id', clubId))
