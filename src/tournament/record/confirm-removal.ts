import { confirm } from '@/ui/dialogs/confirm.tsx'
import { counted, PLAYERS } from '@/ui/text/format.ts'
import { isLive } from './statuses.ts'

interface RemovedTournament {
  name: string
  status: string
  is_archived: boolean | null
  counts?: { entries: number }
}

/** Asks before a tournament goes for good, and says what goes with it. */
export function confirmRemoval({ name, status, is_archived, counts }: RemovedTournament) {
  const entries = counts?.entries ? `регистрации (${counted(counts.entries, PLAYERS)})` : 'регистрации'
  const isPlayed = isLive(status)
  return confirm({
    title: is_archived ? 'Удалить из архива?' : 'Удалить турнир?',
    text: `Это действие нельзя отменить. ${isPlayed ? 'Турнир ещё идёт. ' : ''}«${name}», его ${entries}, уровни и призы будут удалены навсегда. ${
      isPlayed ? 'Результатов у него не будет.' : 'Результаты игроков и их рейтинги останутся.'
    }`,
    action: 'Удалить навсегда',
    danger: true,
  })
}
