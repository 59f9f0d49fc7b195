import { Coffee } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useNow } from '@/core/device/use-now.ts'
import { formatDuration } from '@/ui/text/format.ts'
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
  if (!isRunning)
    return (
      <div className={classes.break} role="status">
        <Coffee size={16} aria-hidden />
        <b>Перерыв после этой раздачи</b>
        {info.durationMinutes > 0 && <span>{info.durationMinutes} мин</span>}
      </div>
    )
  return (
    <div className={classes.break} data-running role="status">
      <Coffee size={22} aria-hidden />
      <div>
        <b>Перерыв</b>
        <small>{info.tournamentName}</small>
      </div>
      <time className="figures">{formatDuration(left)}</time>
      <p>Раздачи возобновятся через {formatDuration(left)}</p>
      <footer>Синхронизировано на всех столах</footer>
    </div>
  )
}
