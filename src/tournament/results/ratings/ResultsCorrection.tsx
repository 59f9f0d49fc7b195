/*
 * Shows the stored results of the selected tournament and lets each be edited or deleted.
 * `ResultsCorrection` handles the case without a tournament, and `Results` loads the list and
 * holds the dialog. Both actions start from the result as it was displayed, which lets the server
 * refuse a correction if somebody has changed it meanwhile.
 */
import { ActionIcon, Group } from '@mantine/core'
import { ListOrdered, Pencil, Trash2 } from 'lucide-react'
import { useWrite } from '@/core/writing/use-write.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { asListed, useDialog } from '@/ui/dialogs/use-dialog.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { type StoredResult, useTournamentResults } from '../queries.ts'
import { ResultsTable } from '../ResultsTable.tsx'
import { deleteGameResult } from './corrections.ts'
import { EditResult } from './EditResult.tsx'

export interface SelectedTournament {
  id: string
  name: string
  /**
   * `null` for a tournament without a club; it is handed to `EditResult` as its `clubId`.
   */
  clan_id: string | null
}

const NOT_SELECTED = 'Выберите турнир для редактирования результатов'

/**
 * `Results` is keyed by the tournament's id, so selecting another one mounts it anew and an editor
 * left open for the former tournament doesn't carry over.
 */
export const ResultsCorrection = ({ tournament }: { tournament: SelectedTournament | undefined }) => (
  <Card
    title="Корректировка результатов турнира"
    caption={tournament ? `Редактирование: ${tournament.name}` : NOT_SELECTED}
  >
    {tournament ? (
      <Results key={tournament.id} tournament={tournament} />
    ) : (
      <EmptyState icon={ListOrdered} title={NOT_SELECTED} />
    )}
  </Card>
)

/**
 * A result may come without its player; the messages then use a general word.
 */
const nameOf = ({ player }: StoredResult) => player?.name ?? 'Игрок'

function Results({ tournament }: { tournament: SelectedTournament }) {
  const query = useTournamentResults(tournament)
  const editor = useDialog<StoredResult>('result')
  // The message is built from the result in hand, since the row is gone once the deletion
  // succeeds. `deleteGameResult` sends along its id, player, place and points as they were seen.
  const [remove] = useWrite(
    (result: StoredResult) =>
      deleteGameResult(result).then(() => `${nameOf(result)}, ${result.position} место`),
    {
      done: (whose) => ['Результат удален', `Запись результата успешно удалена: ${whose}`],
      failed: 'Ошибка удаления',
    },
  )
  // Deletion can't be undone, so `remove` runs only after a yes. It isn't awaited: success and
  // failure are reported by `useWrite`.
  const askToRemove = async (result: StoredResult) => {
    const question = {
      title: 'Удалить результат',
      text: `Вы уверены, что хотите удалить результат игрока ${nameOf(result)} (${result.position} место)? Это действие нельзя отменить. Его очки сразу уйдут из рейтинга.`,
      action: 'Удалить',
      danger: true,
    }
    if (await confirm(question)) remove(result)
  }
  return (
    <QueryState
      query={query}
      failed="Не удалось загрузить результаты турнира"
      isEmpty={({ results }) => !results.length}
      empty={<EmptyState icon={ListOrdered} title="Нет результатов для редактирования" />}
    >
      {({ results }) => {
        // Looked up on each render, so the open form follows reloaded results. If the entry was
        // opened for player A and now belongs to B, the ids differ and the opened version is kept;
        // the same happens if the entry has vanished.
        const listed = asListed(results, editor.subject)
        // Where a colleague has given it to somebody else, it stands there as it was opened, and saving says that it has changed.
        const edited = listed?.player_id === editor.subject?.player_id ? listed : editor.subject
        // `EditResult` gets the full list besides the edited entry, as a correction may also
        // involve the result that already holds the wanted place.
        return (
          <>
            <ResultsTable
              results={results}
              actions={(result) => (
                <Group gap={0} wrap="nowrap">
                  <ActionIcon
                    aria-label={`Изменить результат: ${result.player?.name}`}
                    onClick={() => editor.open(result)}
                  >
                    <Pencil size={18} />
                  </ActionIcon>
                  <ActionIcon
                    color="danger"
                    aria-label={`Удалить результат: ${result.player?.name}`}
                    onClick={() => askToRemove(result)}
                  >
                    <Trash2 size={18} />
                  </ActionIcon>
                </Group>
              )}
            />
            <EditorDialog
              opened={editor.isOpen}
              onClose={editor.close}
              size="md"
              title="Редактировать результат"
              text={`Изменение результата для ${edited?.player?.name}`}
            >
              {edited && (
                <EditResult
                  result={edited}
                  results={results}
                  clubId={tournament.clan_id}
                  onClose={editor.close}
                />
              )}
            </EditorDialog>
          </>
        )
      }}
    </QueryState>
  )
}
