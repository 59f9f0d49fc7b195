import { Coffee } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useNow } from '@/core/device/use-now.ts'
import { formatDuration } from '@/ui/format.ts'
import type { TournamentBreak } from '../state/table-view.ts'
import classes from './Notices.module.css'

const COMING_MS = 30_000

interface TournamentBreakNoticeProps {
  breakInfo: TournamentBreak | null
  onDismiss: () => void
}

/** All tables of the tournament rest, or will after this hand. */
export const TournamentBreakNotice = ({ breakInfo, onDismiss }: TournamentBreakNoticeProps) =>
  breakInfo && <Break key={breakInfo.timestamp} info={breakInfo} onDismiss={onDismiss} />

function Break({ info, onDismiss }: { info: TournamentBreak; onDismiss: () => void }) {
  const isRunning = info.event === 'break_started'
  const now = useNow('second')
  const [isShown, setIsShown] = useState(true)
  const left = Math.max(0, Math.floor((info.timestamp + info.durationSeconds * 1000 - now) / 1000))

  useEffect(() => {
    if (isRunning) return
    const hide = setTimeout(setIsShown, COMING_MS, false)
    return () => clearTimeout(hide)
  }, [isRunning])

  const isOver = isRunning && !left
  useEffect(() => {
    if (isOver) onDismiss()
  }, [isOver, onDismiss])

  if (!isShown || isOver) return null
  return (
    <div className={classes.break} data-running={isRunning || undefined} role="status">
      <Coffee size={22} aria-hidden />
      <div>
        <b>{isRunning ? 'Перерыв' : 'Перерыв после этой раздачи'}</b>
        <small>{info.tournamentName}</small>
      </div>
      {isRunning && <time className="figures">{formatDuration(left)}</time>}
      <p>
        {isRunning
          ? `Раздачи возобновятся через ${formatDuration(left)}`
          : `Перерыв ${info.durationMinutes} мин начнётся после завершения текущей раздачи`}
      </p>
      <footer>Синхронизировано на всех столах</footer>
    </div>
  )
}
