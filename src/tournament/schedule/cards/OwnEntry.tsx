/*
 * Shows a signed-in player his own standing in one tournament and the step that fits it.
 * `useEntry` has already run in the parent, which hands its result down as `own`; `state.kind`
 * then picks what is drawn, and the presses go to the hooks from the actions module. Entering,
 * queueing up and leaving the queue share one busy flag, while cancelling has its own.
 */
import { ActionIcon, Button, Loader, Skeleton } from '@mantine/core'
import { Check, X } from 'lucide-react'
import { useTranslation } from '@/core/texts/texts.ts'
import { formatDuration } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { isLive } from '../../record/statuses.ts'
import { useCancelEntry, useOwnEntryActions } from '../actions.ts'
import { canCancel, getSeatText, isOut } from '../own-places.ts'
import type { useEntry } from '../use-entry.ts'
import { type EntryButtonProps, QUEUE_COLOUR } from './EntryButton.tsx'
import classes from './OwnEntry.module.css'

/**
 * The type is read off `useEntry` itself, so a change to what that hook returns shows up here as a
 * type error.
 */
type OwnEntryProps = EntryButtonProps & { own: ReturnType<typeof useEntry> }

/** Where the signed-in player stands, and the step that is open to him; visitors don't fetch it. */
export default function OwnEntry({ tournament, offersToCancel, isInList, isOnSlide, own }: OwnEntryProps) {
  const { t } = useTranslation()
  const isWide = useScreen('desktop')
  const { player, entry, now, state, joinsClub, isPending, isReading } = own
  const { enter, joinQueue, leaveQueue, isBusy } = useOwnEntryActions(tournament, player)
  const [cancel, isCancelling] = useCancelEntry(player?.id ?? '')
  // During play he looks for his seat, wherever a link has led him.
  const place = entry && isLive(entry.tournament.status) ? getSeatText(entry) : null

  // Shared by the offered, open and full states. The skeleton covers the button while `isReading`,
  // and a press needs a known player with nothing pending or busy, so a second press can't send
  // the same step twice.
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
  // On a slide this is `false`, which React draws as nothing. The queued and offered states both
  // place it after their own content, and it is locked while another step runs.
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
  // The branches on `state.kind` exclude one another, but the cancel button hangs on `entry` and
  // can stand beside them. An offered place counts down: with `until` 90,000 ms after `now`,
  // `formatDuration` gets 90. The note about contacts appears just where a step can still be taken
  // and `joinsClub` is set.
  return (
    <div className={classes.entry}>
      {state.kind === 'entered' && (
        <p className={classes.state} data-tone={entry && isOut(entry) ? undefined : 'live'}>
          {place ?? (
            <>
              <Check size={18} aria-hidden /> {t(isInList && isWide ? 'home.enteredShort' : 'home.entered')}
            </>
          )}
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
