import { backendClient } from '@/core/backend/backend-client.ts'
import { changedRows, Refused, unwrap } from '@/core/writing/write.ts'
import type { Removal } from './confirm-removal.tsx'

/** The steps of a tournament's life that one button takes; the database decides whether they are allowed. */
const STEPS = {
  openRegistration: 'start_tournament_registration',
  start: 'start_tournament',
  pause: 'pause_tournament',
  resume: 'resume_tournament',
  /** The start was a mistake, and players can enter as before. */
  takeStartBack: 'start_tournament_registration',
} as const

export type TournamentStep = keyof typeof STEPS

export const sendStep = (id: string, step: TournamentStep) =>
  unwrap(backendClient.rpc(STEPS[step], { tournament_id_param: id }))

export async function archiveTournament(id: string) {
  const isArchived = await unwrap(backendClient.rpc('archive_tournament', { p_tournament_id: id }))
  if (!isArchived) throw new Refused('Турнир не может быть архивирован в текущем статусе')
  return id
}

/**
 * For good. What is finished goes by way of the archive, and what has begun only where the status says that the director
 * knows it.
 */
export async function deleteTournament(
  { id, status }: { id: string; status: string },
  { withResults }: Removal,
) {
  const deleted = { p_tournament_id: id, p_status: status, p_with_results: withResults }
  await unwrap(backendClient.rpc('delete_tournament_safe', deleted))
  return id
}

/** It stands among the others again. */
export const takeFromArchive = (id: string) =>
  changedRows(backendClient.from('tournaments').update({ is_archived: false }).eq('id', id))
