import { useNow } from '@/core/device/use-now.ts'
import { formatDuration, formatNumber } from '@/ui/text/format.ts'
import classes from './TableTournamentInfo.module.css'

/** What a tournament adds to the table. */
export interface TournamentFigures {
  currentLevel?: number
  /** Milliseconds of the backend's time. */
  levelEndsAt?: number | null
  remainingPlayers?: number
  totalPlayers?: number
}

interface TableTournamentInfoProps extends TournamentFigures {
  smallBlind: number
  bigBlind: number
  ante?: number
}

const LAST_MINUTE = 60

function LevelTime({ endsAt }: { endsAt: number }) {
  const seconds = Math.ceil((endsAt - useNow('second')) / 1000)
  if (seconds <= 0) return null
  return (
    <span className={classes.time} data-last={seconds <= LAST_MINUTE || undefined}>
      {formatDuration(seconds)}
    </span>
  )
}

export function TableTournamentInfo(props: TableTournamentInfoProps) {
  const {
    currentLevel = 1,
    levelEndsAt,
    remainingPlayers = 0,
    totalPlayers = 0,
    smallBlind,
    bigBlind,
    ante,
  } = props
  return (
    <div className={classes.info}>
      <b title="Уровень">{currentLevel}</b>
      <span>
        {formatNumber(smallBlind)}/{formatNumber(bigBlind)}
        {ante ? <small>ante {ante}</small> : null}
      </span>
      {levelEndsAt && <LevelTime endsAt={levelEndsAt} />}
      {totalPlayers > 0 && (
        <span>
          👤 {remainingPlayers}/{totalPlayers}
        </span>
      )}
    </div>
  )
}
