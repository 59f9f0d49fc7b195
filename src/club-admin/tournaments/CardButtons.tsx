/*
 * Draws the row of buttons under a tournament card from its status and publication. The first
 * place goes to pause or resume while the tournament is live, and to publish or hide otherwise.
 * Handlers that need a question await its answer before they call an action from useCardActions,
 * so a declined question writes nothing.
 */
import { ActionIcon, Button } from '@mantine/core'
import { ChevronRight, Eye, EyeOff, Pause, Play } from 'lucide-react'
import { useNow } from '@/core/device/use-now.ts'
import { confirmDate, confirmStart, isDue } from '@/tournament/record/confirm-start.tsx'
import { isLive } from '@/tournament/record/statuses.ts'
import { useOpenClub } from '../club-context.tsx'
import type { ClubTournament } from '../queries.ts'
import { useCardActions } from './actions.ts'

interface CardButtonsProps {
  tournament: ClubTournament
  onManage: () => void
}

/** The next steps of a tournament's life; the most likely one stands out, most of all once it is due. */
export function CardButtons({ tournament, onManage }: CardButtonsProps) {
  const { status, is_published } = tournament
  const actions = useCardActions(useOpenClub().club.id, tournament)
  // The start button turns from plain to filled once isDue holds for this time.
  const now = useNow()
  // A hidden tournament can't be started. Publishing sets the status to registration, so the start
  // button appears with the same change; hiding sets it back to scheduled and takes the button
  // away.
  const canStart = is_published && (status === 'registration' || status === 'scheduled')
  const start = async () => {
    if (await confirmStart(tournament)) actions.start(tournament)
  }
  const goOn = async () => {
    // Resuming goes through the same question as starting, while pausing is sent without one.
    if (await confirmStart(tournament)) actions.takeStep(tournament, 'resume')
  }
  const publish = async () => {
    // Hiding skips the question, because the left side already holds; only publishing has its date
    // confirmed. The row passed on also decides the direction, since the action writes the
    // opposite of its is_published.
    if (is_published || (await confirmDate(tournament, 'Опубликовать'))) actions.publish(tournament)
  }
  const openRegistration = async () => {
    if (await confirmDate(tournament, 'Открыть регистрацию')) actions.takeStep(tournament, 'openRegistration')
  }
  return (
    <>
      {isLive(status) ? (
        <Button
          px="sm"
          variant={status === 'paused' ? 'filled' : 'default'}
          leftSection={status === 'paused' ? <Play size={16} /> : <Pause size={16} />}
          onClick={status === 'paused' ? goOn : () => actions.takeStep(tournament, 'pause')}
        >
          {status === 'paused' ? 'Возобновить' : 'Пауза'}
        </Button>
      ) : (
        <Button
          px="sm"
          variant={is_published ? 'default' : 'light'}
          leftSection={is_published ? <EyeOff size={16} /> : <Eye size={16} />}
          onClick={publish}
        >
          {is_published ? 'Скрыть' : 'Опубликовать'}
        </Button>
      )}
      {is_published && status === 'scheduled' && (
        <Button px="sm" variant="light" onClick={openRegistration}>
          Открыть регистрацию
        </Button>
      )}
      {canStart && (
        <Button
          px="sm"
          variant={isDue(tournament, now) ? 'filled' : 'default'}
          leftSection={<Play size={16} />}
          onClick={start}
        >
          Запустить
        </Button>
      )}
      <ActionIcon ml="auto" variant="default" aria-label="Управление" onClick={onManage}>
        <ChevronRight size={20} />
      </ActionIcon>
    </>
  )
}
