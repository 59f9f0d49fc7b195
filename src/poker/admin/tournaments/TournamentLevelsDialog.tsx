/*
 * Shows the blind levels of one online tournament in a dialog and marks the current one. A single
 * query supplies the title, the current level and the levels, and QueryState decides whether the
 * list or an empty state is drawn.
 */
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { useLast } from '@/ui/dialogs/use-dialog.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { formatDuration } from '@/ui/text/format.ts'
import { useOnlineTournament } from '../../tournaments/queries.ts'
import { OnlineLevels } from './structure/OnlineLevels.tsx'
import classes from './TournamentDialogs.module.css'

interface TournamentLevelsDialogProps {
  /** Null while it is closed. */
  tournamentId: string | null
  onClose: () => void
}

/** The blinds of an online tournament, and where it stands. */
export function TournamentLevelsDialog({ tournamentId, onClose }: TournamentLevelsDialogProps) {
  const tournament = useOnlineTournament(useLast(tournamentId) ?? '')
  // The text counts a tournament without a current level as being at level 1, while the list gets
  // the raw value and can tell the difference.
  const { name, current_level } = tournament.data ?? {}
  // Both a missing tournament and one without levels count as empty, and the title then tells them
  // apart: data that is null means deleted, otherwise the structure was never set up. A time of 0
  // seconds is shown as a dash.
  return (
    <EditorDialog
      opened={tournamentId !== null}
      onClose={onClose}
      title={name ? `Структура блайндов: ${name}` : 'Структура блайндов'}
      text={name && `Текущий уровень: ${current_level ?? 1}`}
    >
      <div className={classes.content}>
        <QueryState
          query={tournament}
          isEmpty={(data) => !data?.levels.length}
          empty={<EmptyState title={tournament.data ? 'Структура не настроена' : 'Турнир удалён'} />}
        >
          {(data) => (
            <OnlineLevels
              levels={data?.levels ?? []}
              currentLevel={current_level}
              time={(seconds) => (seconds ? formatDuration(seconds) : '-')}
            />
          )}
        </QueryState>
      </div>
    </EditorDialog>
  )
}
