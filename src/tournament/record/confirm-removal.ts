/*
 * Asks the director to confirm that a tournament is deleted for good, and resolves to the answer
 * of the dialog; the deletion itself is left to the caller. The wording depends on the status, the
 * archive flag and the number of entries, which is fetched when the caller has not brought it.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { counted, formatDate, PLAYERS } from '@/ui/text/format.ts'
import { isAhead, isLive } from './statuses.ts'

interface RemovedTournament {
  id: string
  name: string
  status: string
  start_time: string | null
  is_archived: boolean | null
  counts?: { entries: number }
}

/** Undefined where nobody can tell now. */
async function countEntries(tournament: string) {
  // `maybeSingle` gives null data when there is no row, so a missing count ends as undefined
  // instead of an error.
  const counts = backendClient.from('tournament_counts').select('entries').eq('tournament_id', tournament)
  return (await counts.maybeSingle()).data?.entries
}

function tellLoss(status: string, players: number | null | undefined) {
  if (isLive(status)) return ' Результатов у него не будет.'
  if (!isAhead(status)) return ' Результаты игроков и их рейтинги останутся.'
  // Only a known zero drops the warning; an unknown number keeps it, since somebody may have
  // entered.
  return players === 0 ? '' : ' Записавшимся об этом никто не сообщит: предупредите их.'
}

/** Asks before a tournament goes for good, and says what goes with it. */
export async function confirmRemoval(tournament: RemovedTournament) {
  const { id, name, status, start_time, is_archived, counts } = tournament
  const players = counts ? counts.entries : await countEntries(id)
  // Zero and unknown both leave the number out of the sentence.
  const entries = players ? `регистрации (${counted(players, PLAYERS)})` : 'регистрации'
  const called = start_time ? `«${name}» от ${formatDate(start_time)}` : `«${name}»`
  return confirm({
    title: is_archived ? 'Удалить из архива?' : 'Удалить турнир?',
    text: `Это действие нельзя отменить. ${isLive(status) ? 'Турнир ещё идёт. ' : ''}${called}, его ${entries}, уровни и призы будут удалены навсегда.${tellLoss(status, players)}`,
    action: 'Удалить навсегда',
    danger: true,
  })
}
