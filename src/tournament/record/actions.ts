import { backendClient } from '@/core/backend/backend-client.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { queries } from '@/core/reading/query-client.ts'
import { runWrite } from '@/core/writing/run-write.ts'
import { offerAgain } from '@/core/writing/use-offer-back.ts'
import { changedRows, Refused, unwrap } from '@/core/writing/write.ts'
import type { ToastOffer } from '@/ui/feedback/ToastText.tsx'
import type { Removal } from './confirm-removal.tsx'
import type { Tournament } from './queries.ts'

/** A tournament as the director saw it when he decided: the database compares what matters. */
interface Seen {
  id: string
  status: string
  started_at: string | null
}

/** The steps of a tournament's life that one button takes; the database decides whether they are allowed. */
const STEPS = {
  openRegistration: ({ id }: Seen) =>
    backendClient.rpc('start_tournament_registration', { tournament_id_param: id }),
  start: ({ id, status }: Seen) =>
    backendClient.rpc('start_tournament', { tournament_id_param: id, p_seen: status }),
  pause: ({ id }: Seen) => backendClient.rpc('pause_tournament', { tournament_id_param: id }),
  resume: ({ id }: Seen) => backendClient.rpc('resume_tournament', { tournament_id_param: id }),
  /** The start was a mistake, and players can enter as before. */
  takeStartBack: ({ id, started_at }: Seen) =>
    backendClient.rpc('start_tournament_registration', {
      tournament_id_param: id,
      // The card shows a start at the press, before it has its time.
      p_started_by: started_at ?? justNow(),
    }),
}

export type TournamentStep = keyof typeof STEPS

/** How a tournament stands after each. */
export const STATUS_AFTER = {
  openRegistration: 'registration',
  start: 'running',
  pause: 'paused',
  resume: 'running',
  takeStartBack: 'registration',
} as const satisfies Record<TournamentStep, Tournament['status']>

export const sendStep = (seen: Seen, step: TournamentStep) => unwrap(STEPS[step](seen))

/** Just now; this device's time may be a little behind. */
const justNow = () => new Date(backendNow() + 1000).toISOString()

/** Whoever has begun the wrong tournament sees it in the notice about its start, if not when he is asked to end it. */
export function offerStartBack(id: string, started_at: string | null = justNow()): ToastOffer {
  return offerAgain('Отменить старт', (write) => runWrite(queries, write), {
    send: () => sendStep({ id, status: 'running', started_at }, 'takeStartBack'),
    done: 'Старт отменён',
    failed: 'Старт не отменён',
  })
}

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
  { withResults, entries }: Removal,
) {
  const deleted = {
    p_tournament_id: id,
    p_status: status,
    p_with_results: withResults,
    p_entries: entries,
  }
  await unwrap(backendClient.rpc('delete_tournament_safe', deleted))
  return id
}

/** It stands among the others again. */
export const takeFromArchive = (id: string) =>
  changedRows(backendClient.from('tournaments').update({ is_archived: false }).eq('id', id))
