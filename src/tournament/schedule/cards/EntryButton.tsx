import { ActionIcon, Button, Loader, Skeleton } from '@mantine/core'
import { Check, X } from 'lucide-react'
import type { ReactNode } from 'react'
import { Link, useLocation } from 'react-router'
import { useAuth } from '@/core/session/session.tsx'
import { signInAddress } from '@/core/sign-in/next-page.ts'
import { useTranslation } from '@/core/texts/texts.ts'
import { formatDuration } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { useCancelEntry, useOwnEntryActions } from '../actions.ts'
import { TOURNAMENT_PARAMETER } from '../details/tournament-address.ts'
import { canCancel } from '../own-places.ts'
import type { ListedTournament } from '../queries.ts'
import { useEntry } from '../use-entry.ts'
import classes from './EntryButton.module.css'

interface EntryButtonProps {
  tournament: ListedTournament
  /** Offers to give the place back, too. */
  offersToCancel?: boolean
  /** On a card in a list, where the next step says all; a visitor signs in first. */
  isInList?: boolean
  /** On a slide a queue is joined, not left. */
  isOnSlide?: boolean
  /** What stands here when nobody can enter. */
  closed?: ReactNode
}

const QUEUE_COLOUR = 'warning'

/** The one step that is open to this person: enter, take an offered place, queue up. */
export function EntryButton(props: EntryButtonProps) {
  const { tournament, offersToCancel, isInList, isOnSlide, closed } = props
  const { t } = useTranslation()
  const isWide = useScreen('desktop')
  const { isAuthenticated } = useAuth()
  const { player, entry, now, state, joinsClub, isPending, isReading } = useEntry(tournament)
  const { enter, joinQueue, leaveQueue, isBusy } = useOwnEntryActions(tournament, player)
  const [cancel, isCancelling] = useCancelEntry(player?.id ?? '')
  const { pathname, search } = useLocation()

  if (state.kind === 'closed') return closed
  if (!isAuthenticated) {
    const back = new URLSearchParams(search)
    back.set(TOURNAMENT_PARAMETER, tournament.id)
    const isFull = state.kind === 'full'
    const [inList, alone] = isFull
      ? (['home.queueUp', 'home.signInToQueue'] as const)
      : (['home.signUp', 'home.signInToEnter'] as const)
    return (
      <Button
        fullWidth
        color={isFull ? QUEUE_COLOUR : undefined}
        component={Link}
        to={signInAddress(`${pathname}?${back}`)}
      >
        {t(isInList ? inList : alone)}
      </Button>
    )
  }
  const step = (text: string, act: () => unknown, color?: string) => (
    <Skeleton className={classes.step} visible={isReading}>
      <Button
        fullWidth
        color={color}
        leftSection={isBusy && <Loader size="xs" color="currentColor" />}
        disabled={!player || isPending || isBusy}
        onClick={act}
      >
        {text}
      </Button>
    </Skeleton>
  )
  const leave = !isOnSlide && (
    <ActionIcon
      variant="default"
      aria-label={t('home.leaveQueue')}
      title={t('home.leaveQueue')}
      disabled={isBusy}
      onClick={() => leaveQueue()}
    >
      <X size={18} />
    </ActionIcon>
  )
  return (
    <div className={classes.entry}>
      {state.kind === 'entered' && (
        <p className={classes.state} data-tone="live">
          <Check size={18} aria-hidden /> {t(isInList && isWide ? 'home.enteredShort' : 'home.entered')}
        </p>
      )}
      {entry && offersToCancel && canCancel(entry) && (
        <Button variant="subtle" color="gray" loading={isCancelling} onClick={() => cancel(entry)}>
          {t('home.cancelEntry')}
        </Button>
      )}
      {state.kind === 'queued' && (
        <>
          <p className={classes.state} data-tone="warning">
            {t('home.queued')} №{state.place}
          </p>
          {leave}
        </>
      )}
      {state.kind === 'offered' && (
        <>
          {step(
            `${t('home.takePlace')} ${formatDuration((state.until - now) / 1000)}`,
            () => enter(),
            'live',
          )}
          {leave}
        </>
      )}
      {state.kind === 'open' &&
        step(t(isBusy ? 'home.signingUp' : isInList ? 'home.signUp' : 'home.signUpForThis'), () => enter())}
      {state.kind === 'full' && step(t('home.queueUp'), () => joinQueue(), QUEUE_COLOUR)}
      {joinsClub && ['open', 'full', 'offered'].includes(state.kind) && (
        <small className={classes.note}>{t('home.clubSeesContacts')}</small>
      )}
    </div>
  )
}
