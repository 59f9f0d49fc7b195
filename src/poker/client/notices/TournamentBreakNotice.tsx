/*
 * Holds two notices about a tournament's break, chosen by the event in the same `breakInfo`: one
 * announces it while the hand is still played, the other counts it down. Both inner components are
 * keyed by the announcement's timestamp, so a new announcement mounts a fresh one with its own
 * state and timers.
 */
import { Coffee } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useNow } from '@/core/device/use-now.ts'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { formatDuration } from '@/ui/text/format.ts'
import type { TournamentBreak } from '../state/table-view.ts'
import classes from './TournamentBreakNotice.module.css'

const COMING_MS = 30_000

const EverywhereAlike = () => (
  <footer>
    <LiveDot /> Синхронизировано на всех столах
  </footer>
)

/** All tables of the tournament will rest after this hand. It stands by the buttons: the table is still played at. */
export const ComingBreakNotice = ({ breakInfo }: { breakInfo: TournamentBreak | null }) =>
  breakInfo?.event === 'break_starting' && <ComingBreak key={breakInfo.timestamp} info={breakInfo} />

function ComingBreak({ info }: { info: TournamentBreak }) {
  const [isShown, setIsShown] = useState(true)
  // The empty dependency list is enough because of that key: a later announcement doesn't reuse
  // this component, but starts its own 30 seconds.
  useEffect(() => {
    const hide = setTimeout(setIsShown, COMING_MS, false)
    return () => clearTimeout(hide)
  }, [])
  return (
    isShown && (
      <div className={classes.coming} role="status" data-coming>
        <b>
          <Coffee size={14} aria-hidden /> Перерыв после этой раздачи
        </b>
        <small>{info.tournamentName}</small>
        <p>
          Перерыв {info.durationMinutes > 0 && `${info.durationMinutes} мин `}
          начнётся после завершения текущей раздачи
        </p>
        <EverywhereAlike />
      </div>
    )
  )
}

interface TournamentBreakNoticeProps {
  breakInfo: TournamentBreak | null
  onDismiss: () => void
}

/** All tables of the tournament rest: it lies where the board will be. */
export const TournamentBreakNotice = ({ breakInfo, onDismiss }: TournamentBreakNoticeProps) =>
  breakInfo?.event === 'break_started' && (
    <Break key={breakInfo.timestamp} info={breakInfo} onDismiss={onDismiss} />
  )

function Break({ info, onDismiss }: { info: TournamentBreak; onDismiss: () => void }) {
  const now = useNow('second')
  // Start plus length is the end in milliseconds. With a break of 300 seconds, of which 120.5 have
  // passed, 179.5 remain and 180 is shown.
  const seconds = Math.ceil((info.timestamp + info.durationSeconds * 1000 - now) / 1000)
  // The upper bound matters when the local time is still behind the timestamp: 2 seconds early
  // would give 302, but 300 is shown.
  const left = Math.max(0, Math.min(seconds, info.durationSeconds))
  // Dismissing changes the parent's state, so it waits for an effect instead of happening during
  // rendering.
  useEffect(() => {
    if (!left) onDismiss()
  }, [left, onDismiss])
  return (
    left > 0 && (
      <div className={classes.break} role="status">
        <b>
          <Coffee size={18} aria-hidden /> Перерыв
        </b>
        <small>{info.tournamentName}</small>
        <time className="figures" aria-hidden>
          {formatDuration(left)}
        </time>
        <p role="timer">Раздачи возобновятся через {formatDuration(left)}</p>
        <EverywhereAlike />
      </div>
    )
  )
}
