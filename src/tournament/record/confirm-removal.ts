import { backendClient } from '@/core/backend/backend-client.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { counted, formatDate, PLAYERS } from '@/ui/text/format.ts'
import { isLive } from './statuses.ts'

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
  const counts = backendClient.from('tournament_counts').select('entries').eq('tournament_id', tournament)
  return (await counts.maybeSingle()).data?.entries
}

/** Asks before a tournament goes for good, and says what goes with it. */
export async function confirmRemoval(tournament: RemovedTournament) {
  const { id, name, status, start_time, is_archived, counts } = tournament
  const players = counts ? counts.entries : await countEntries(id)
  const entries = players ? `регистрации (${counted(players, PLAYERS)})` : 'регистрации'
  const called = start_time ? `«${name}» от ${formatDate(start_time)}` : `«${name}»`
  const isPlayed = isLive(status)
  return confirm({
    title: is_archived ? 'Удалить из архива?' : 'Удалить турнир?',
    text: `Это действие нельзя отменить. ${isPlayed ? 'Турнир ещё идёт. ' : ''}${called}, его ${entries}, уровни и призы будут удалены навсегда. ${
      isPlayed ? 'Результатов у него не будет.' : 'Результаты игроков и их рейтинги останутся.'
    }`,
    action: 'Удалить навсегда',
    danger: true,
  })
}
