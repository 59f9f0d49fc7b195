import { Checkbox } from '@mantine/core'
import { backendClient } from '@/core/backend/backend-client.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { counted, formatDate, PLAYERS } from '@/ui/text/format.ts'
import { isAhead, isFinished, isLive } from './statuses.ts'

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

function tellLoss(status: string, players: number | null | undefined) {
  if (isLive(status)) return ' Результатов у него не будет.'
  if (isFinished(status))
    return ' Его сборы исчезнут из финансов клуба. Результаты игроков и их рейтинги останутся, если вы не уберёте и их.'
  if (!isAhead(status)) return ''
  return players === 0 ? '' : ' Записавшимся об этом никто не сообщит: предупредите их.'
}

/** What was decided about a tournament that goes for good. */
export interface Removal {
  /** Its results go, too: it will be entered anew. */
  withResults: boolean
  /** How many had entered when that was asked. */
  entries?: number
}

/** Asks before a tournament goes for good, and says what goes with it. False when it stays. */
export async function confirmRemoval(tournament: RemovedTournament): Promise<Removal | false> {
  const { id, name, status, start_time, is_archived, counts } = tournament
  const players = counts ? counts.entries : await countEntries(id)
  const entries = players ? `регистрации (${counted(players, PLAYERS)})` : 'регистрации'
  const called = start_time ? `«${name}» от ${formatDate(start_time)}` : `«${name}»`
  const removal: Removal = { withResults: false, entries: players ?? undefined }
  const isWanted = await confirm({
    title: is_archived ? 'Удалить из архива?' : 'Удалить турнир?',
    text: (
      <>
        {`Это действие нельзя отменить. ${isLive(status) ? 'Турнир ещё идёт. ' : ''}${called}, его ${entries}, уровни и призы будут удалены навсегда.${tellLoss(status, players)}`}
        {isFinished(status) && (
          <Checkbox
            mt="md"
            label="Убрать и результаты"
            description="Если вы введёте турнир заново: иначе он посчитается дважды. Рейтинги, игры и билеты станут такими, как без него."
            onChange={(event) => {
              removal.withResults = event.currentTarget.checked
            }}
          />
        )}
      </>
    ),
    action: 'Удалить навсегда',
    danger: true,
  })
  return isWanted && removal
}
