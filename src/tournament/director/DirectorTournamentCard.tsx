/*
 * Draws one tournament of the director's list with its figures and the steps open to it. The
 * status picks the buttons: NEXT_STEPS gives the play steps, isAhead adds the publication switch
 * and isOver adds archiving. A step runs through take, which asks for confirmation where needed,
 * calls the shared action and then tells the parent that play has begun. Archiving and deleting
 * follow the same order of question, action and report, with onGone as the report.
 */
import { Button } from '@mantine/core'
import {
  Archive,
  Eye,
  EyeOff,
  type LucideIcon,
  Pause,
  Pencil,
  Play,
  Trash2,
  Undo2,
  UserPlus,
} from 'lucide-react'
import { useId } from 'react'
import { useNow } from '@/core/device/use-now.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { RowActions } from '@/ui/lists/RowActions.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatDateTime, formatRubles } from '@/ui/text/format.ts'
import type { TournamentStep } from '../record/actions.ts'
import { confirmRemoval } from '../record/confirm-removal.tsx'
import { confirmStart, confirmStartBack, isDue } from '../record/confirm-start.tsx'
import { ForgottenNote } from '../record/ForgottenNote.tsx'
import { entryFee } from '../record/fields.ts'
import { isEarly, isPlayed } from '../record/play-order.ts'
import { isAhead, isFinished, isLive } from '../record/statuses.ts'
import { TournamentStatusBadge } from '../record/TournamentStatusBadge.tsx'
import { formatStack } from '../schedule/facts.ts'
import { useTournamentActions } from './actions.ts'
import { ClubPanelLink } from './ClubPanelLink.tsx'
import type { DirectedTournament } from './queries.ts'

interface DirectorTournamentCardProps {
  tournament: DirectedTournament
  isSelected: boolean
  onSelect: () => void
  onEdit: () => void
  /**
   * Called after archiving or deleting has succeeded, so the parent can drop what it still holds
   * about this tournament.
   */
  onGone: () => void
  /** Play has begun or goes on. */
  onStarted: () => void
}

/**
 * One button of the footer; its step is passed unchanged to take.
 */
interface StepButton {
  step: TournamentStep
  label: string
  icon: LucideIcon
  /**
   * Marks the step to stand out: filled once isDue says so, light before that. Without it the
   * button keeps the default look.
   */
  isMain?: boolean
}

/** What can happen next to a tournament, by its status; the main step stands out, most of all on the day. */
const NEXT_STEPS: Record<string, StepButton[]> = {
  scheduled: [
    { step: 'openRegistration', label: 'Регистрация', icon: UserPlus, isMain: true },
    { step: 'start', label: 'Старт', icon: Play },
  ],
  registration: [{ step: 'start', label: 'Запустить', icon: Play, isMain: true }],
  running: [{ step: 'pause', label: 'Пауза', icon: Pause }],
  paused: [{ step: 'resume', label: 'Возобновить', icon: Play, isMain: true }],
}

/**
 * The card keeps no copy of the status, so its buttons change when a new tournament prop arrives.
 * A status absent from NEXT_STEPS yields no step buttons.
 */
export function DirectorTournamentCard(props: DirectorTournamentCardProps) {
  const { tournament, isSelected, onSelect, onEdit, onGone, onStarted } = props
  const { id, name, status, is_published } = tournament
  const { takeStep, togglePublished, handleArchiveTournament, handleDeleteTournament } =
    useTournamentActions()
  // Offers the archive button and takes deletion out of the row actions. Deletion also needs a
  // status that is not live, with paused let through as an exception.
  const isOver = isFinished(status)
  const nameId = useId()
  // The early-start check and the due check share this one moment, so within a render they judge
  // by the same time.
  const now = useNow()

  // A declined question ends the step before anything is sent. Take start: confirmStart yes,
  // takeStep succeeds, onStarted runs. Take pause: no question, takeStep runs, onStarted is not
  // called.
  const take = async (step: TournamentStep) => {
    // Start and resume share one question and one report, as both set play going.
    const isPlayNext = step === 'start' || step === 'resume'
    if (isPlayNext && !(await confirmStart(tournament))) return
    if (step === 'takeStartBack' && !(await confirmStartBack(tournament))) return
    // The order matters: the step is awaited first, so a failed one never reports play as started.
    if ((await takeStep(tournament, step)) && isPlayNext) onStarted()
  }
  const askToArchive = async () => {
    if (!(await confirm({ title: 'Архивировать турнир?', text: name, action: 'В архив' }))) return
    // A falsy result leaves the card and the parent's selection as they were.
    if (await handleArchiveTournament(id)) onGone()
  }
  const askToDelete = async () => {
    // The answer is more than a yes: it is handed on to the delete action, and a falsy one means
    // the director backed out.
    const removal = await confirmRemoval(tournament)
    if (removal && (await handleDeleteTournament(tournament, removal))) onGone()
  }

  return (
    <Card
      above={<ClubPanelLink club={tournament.club} />}
      titleId={nameId}
      title={name}
      caption={
        <>
          {formatDateTime(tournament.start_time)} <TournamentStatusBadge status={status} />
        </>
      }
      actions={
        <RowActions
          of={name}
          actions={[
            isEarly(tournament, now) && {
              label: 'Отменить старт',
              icon: Undo2,
              // Goes through take as well, and so gets its own confirmation and does not call
              // onStarted.
              run: () => take('takeStartBack'),
            },
            { label: 'Изменить турнир', icon: Pencil, run: onEdit },
            (!isLive(status) || status === 'paused') &&
              !isOver && { label: 'Удалить турнир', icon: Trash2, run: askToDelete },
          ]}
        />
      }
      tone={isPlayed(tournament) ? 'live' : undefined}
      isSelected={isSelected}
      onClick={onSelect}
      footer={
        <>
          {isAhead(status) && (
            <Button
              variant="default"
              leftSection={is_published ? <Eye size={16} /> : <EyeOff size={16} />}
              aria-describedby={nameId}
              aria-pressed={is_published}
              onClick={() => togglePublished(tournament)}
            >
              {is_published ? 'Опубликован' : 'Публикация'}
            </Button>
          )}
          {NEXT_STEPS[status]?.map(({ step, label, icon: Icon, isMain }) => (
            <Button
              key={step}
              variant={isMain ? (isDue(tournament, now) ? 'filled' : 'light') : 'default'}
              leftSection={<Icon size={16} />}
              aria-describedby={nameId}
              onClick={() => take(step)}
            >
              {label}
            </Button>
          ))}
          {isOver && (
            <Button
              variant="default"
              leftSection={<Archive size={16} />}
              aria-describedby={nameId}
              onClick={askToArchive}
            >
              В архив
            </Button>
          )}
        </>
      }
    >
      <ForgottenNote tournament={tournament} />
      <Figures
        isPlain
        items={[
          ['Взнос', formatRubles(entryFee(tournament))],
          ['Стек', formatStack(tournament.starting_chips)],
          ['Игроков', tournament.max_players || '∞'],
          ...(isLive(status) ? [['Уровень', tournament.current_level ?? 1] as const] : []),
        ]}
      />
    </Card>
  )
}
