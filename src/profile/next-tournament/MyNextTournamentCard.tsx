/*
 * Draws a tournament as a card that opens on a press and, when dragged left, uncovers a cancel
 * button behind it. One motion value, the card's horizontal offset, drives the button's width and
 * the card's opacity without re-rendering; React state holds just whether the button is uncovered
 * and whether a cancellation is running. A drag ends by picking a resting offset and springing the
 * card there. The texts on the card are worked out separately, from the tournament's status, the
 * seat and the waiting note.
 */
import { Loader, UnstyledButton } from '@mantine/core'
import { ChevronRight, Clock, X } from 'lucide-react'
import { animate, domMax, LazyMotion, useMotionValue, useTransform } from 'motion/react'
import * as m from 'motion/react-m'
import { useRef, useState } from 'react'
import { triggerHaptic } from '@/core/device/haptics.ts'
import { useNow } from '@/core/device/use-now.ts'
import { isLive } from '@/tournament/record/statuses.ts'
import type { PlayerEntry } from '@/tournament/schedule/player-entries.ts'
import type { ListedTournament } from '@/tournament/schedule/queries.ts'
import { formatStartCountdown } from '@/tournament/schedule/start-time.ts'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { formatDateTime } from '@/ui/text/format.ts'
import classes from './MyNextTournamentCard.module.css'
import { PULL_RANGE, restAfterPull, SLIP_PX } from './pull.ts'

interface AboutProps {
  tournament: PlayerEntry['tournament'] | ListedTournament
  /** Whose it is, where that isn't plain. */
  club?: string
  /** Where he sits, once he does. */
  seat?: string | null
  /** That he waits for a place, and in which one. */
  waiting?: string
}

interface MyNextTournamentCardProps extends AboutProps {
  onOpen: () => void
  /** Without it the card can't be pulled aside: whoever plays can't cancel any more. */
  onCancel?: () => Promise<unknown>
}

/** The player's next game; pulled to the left, it offers to cancel. */
export function MyNextTournamentCard({ onOpen, onCancel, ...about }: MyNextTournamentCardProps) {
  const x = useMotionValue(0)
  // The button fills the gap that the card leaves: an offset of -72 gives a width of 72. Elastic
  // dragging can carry the card a little to the right of 0, and the clamp keeps the width from
  // going negative then.
  const width = useTransform(x, (pulled) => Math.max(0, -pulled))
  // Fades in step with the pull: at rest on -72 it is 0.85 + 0.15 × 8/80 = 0.865.
  const opacity = useTransform(x, [PULL_RANGE.left, 0], [0.85, 1])
  const [isActionShown, setIsActionShown] = useState(false)
  const [isCancelling, setIsCancelling] = useState(false)
  // A ref, because the click that ends a drag must read the new value at once, and nothing drawn
  // depends on it.
  const wasPulled = useRef(false)

  function settle(at: number) {
    // Follows the target and not the moving offset, so a press during the spring already acts on
    // where the card is going.
    setIsActionShown(at < 0)
    animate(x, at, { type: 'spring', stiffness: 500, damping: 40 })
  }
  function release() {
    // Let go at -61, the card rests at -72 with the button out; at -59 it goes back to 0.
    const rest = restAfterPull(x.get())
    triggerHaptic(rest ? 'medium' : 'light')
    settle(rest)
  }
  /** The end of a pull is no press. A press while the action is shown only hides it. */
  function press() {
    if (wasPulled.current) return
    if (!isActionShown) return onOpen()
    triggerHaptic('light')
    settle(0)
  }
  async function cancel() {
    triggerHaptic('error')
    setIsCancelling(true)
    // While this is awaited the button is disabled and dragging is off, so a second cancellation
    // can't be started.
    await onCancel?.()
    setIsCancelling(false)
    settle(0)
  }
  return (
    <LazyMotion features={domMax}>
      <div className={classes.frame}>
        {onCancel && (
          <m.div className={classes.action} style={{ width }}>
            <UnstyledButton
              disabled={isCancelling}
              onFocus={() => settle(restAfterPull(PULL_RANGE.left))}
              onClick={cancel}
            >
              {isCancelling ? <Loader size="sm" color="black" /> : <X size={20} aria-hidden />}
              Отмена
            </UnstyledButton>
          </m.div>
        )}
        <m.div
          className={classes.card}
          style={{ x, opacity }}
          drag={onCancel && !isCancelling ? 'x' : false}
          dragConstraints={PULL_RANGE}
          dragElastic={0.05}
          dragMomentum={false}
          onPointerDown={() => {
            // Without this reset one pull would swallow the presses after it.
            wasPulled.current = false
          }}
          onDrag={(_, { offset }) => {
            // A slip of up to 10 px still counts as a press. Coming back doesn't clear the flag,
            // so a pull out and back opens nothing.
            if (Math.abs(offset.x) > SLIP_PX) wasPulled.current = true
          }}
          onDragEnd={release}
        >
          <UnstyledButton onClick={press}>
            <About {...about} />
          </UnstyledButton>
        </m.div>
      </div>
    </LazyMotion>
  )
}

function About({ tournament, club, seat, waiting }: AboutProps) {
  const now = useNow()
  const isPlayed = isLive(tournament.status)
  const state = waiting || (isPlayed ? 'Идёт сейчас' : 'Зарегистрирован')
  const countdown = isPlayed ? null : formatStartCountdown(Date.parse(tournament.start_time) - now, 'word')
  // In the hall he looks for his seat, before that for his game.
  const [first, second] =
    !isPlayed || waiting
      ? [tournament.name, formatDateTime(tournament.start_time)]
      : seat
        ? [seat, [tournament.name, club].filter(Boolean).join(' · ')]
        : [tournament.name, 'Ждите места: стол назовёт директор']
  // Before the start the seat stands beside the state; once play is on it becomes the headline
  // instead, unless a waiting text is given.
  return (
    <>
      <span className={classes.about}>
        <small data-tone={waiting ? 'warning' : 'live'}>
          {isPlayed && !waiting && <LiveDot />} {[state, !isPlayed && seat].filter(Boolean).join(' · ')}
        </small>
        <strong>{first}</strong>
        <span>{second}</span>
      </span>
      {isPlayed && <span className={classes.when}>Турнир проходит прямо сейчас</span>}
      {countdown && (
        <span className={classes.when}>
          Начало через
          <b>
            <Clock size={18} aria-hidden /> {countdown}
          </b>
        </span>
      )}
      <ChevronRight size={20} aria-hidden />
    </>
  )
}
