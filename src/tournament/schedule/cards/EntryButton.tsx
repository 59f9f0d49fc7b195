import { ActionIcon, Button, type ButtonProps, Skeleton } from '@mantine/core'
import { Check, X } from 'lucide-react'
import type { ReactNode } from 'react'
import { Link, useLocation } from 'react-router'
import { useAuth } from '@/core/session/session.tsx'
import { signInAddress } from '@/core/sign-in/next-page.ts'
import { useTranslation } from '@/core/texts/texts.ts'
import { formatDuration } from '@/ui/text/format.ts'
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
  /** In lists of many tournaments: only a place that is offered right now stands out. */
  isQuiet?: boolean
  /** What stands here when nobody can enter. */
  closed?: ReactNode
}

/** The one step that is open to this person: enter, take an offered place, queue up. */
export function EntryButton({ tournament, offersToCancel, isQuiet, closed }: EntryButtonProps) {
  const { t } = useTranslation()
  const { isAuthenticated } = useAuth()
  const { player, entry, now, state, joinsClub, isPending, isReading } = useEntry(tournament)
  const { enter, joinQueue, leaveQueue, isBusy } = useOwnEntryActions(tournament, player)
  const [cancel, isCancelling] = useCancelEntry(player?.id ?? '')
  const { pathname, search } = useLocation()

  const look = isQuiet ? ({ variant: 'default' } as const) : {}

  if (state.kind === 'closed') return closed
  if (!isAuthenticated) {
    const back = new URLSearchParams(search)
    back.set(TOURNAMENT_PARAMETER, tournament.id)
    return (
      <Button {...look} fullWidth component={Link} to={signInAddress(`${pathname}?${back}`)}>
        {t(isQuiet ? 'home.signUp' : state.kind === 'full' ? 'home.signInToQueue' : 'home.signInToEnter')}
      </Button>
    )
  }
  const step = (text: string, act: () => unknown, color?: ButtonProps['color'], isDue?: boolean) => (
    <Skeleton className={classes.step} visible={isReading}>
      <Button
        {...(isDue ? {} : look)}
        fullWidth
        color={color}
        loading={isBusy}
        disabled={!player || isPending}
        onClick={act}
      >
        {text}
      </Button>
    </Skeleton>
  )
  const leave = (
    <ActionIcon
      size="input-sm"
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
          <Check size={18} aria-hidden /> {t('home.entered')}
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
            true,
          )}
          {leave}
        </>
      )}
      {state.kind === 'open' && step(t('home.signUp'), () => enter())}
      {state.kind === 'full' && step(t('home.queueUp'), () => joinQueue(), 'warning')}
      {joinsClub && ['open', 'full', 'offered'].includes(state.kind) && (
        <small className={classes.note}>{t('home.clubSeesContacts')}</small>
      )}
    </div>
  )
}
