import { Progress, Stack } from '@mantine/core'
import { formatDuration, formatNumber } from '@/ui/text/format.ts'
import type { OnlineTournament } from '../../queries.ts'
import { TournamentLevels } from '../../TournamentLevels.tsx'
import { useLevelTime } from '../use-level-time.ts'
import classes from './TournamentLobby.module.css'

type Level = OnlineTournament['levels'][number]

const blindsOf = ({ small_blind, big_blind, ante }: Level) =>
  `${formatNumber(small_blind)}/${formatNumber(big_blind)}${ante ? ` (ante ${formatNumber(ante)})` : ''}`

/** The level in play with what is left of it, and all others. */
export function TournamentLobbyLevelsTab({ tournament }: { tournament: OnlineTournament }) {
  const { levels, current_level } = tournament
  const current = levels.find(({ level }) => level === current_level)
  return (
    <Stack gap="md">
      {current && <Current tournament={tournament} current={current} />}
      <TournamentLevels levels={levels} currentLevel={current_level} isPlayed />
    </Stack>
  )
}

function Current({ tournament, current }: { tournament: OnlineTournament; current: Level }) {
  const seconds = useLevelTime(tournament)
  const isBreak = current.is_break || tournament.status === 'break'
  const length =
    tournament.status === 'break' && !current.is_break ? tournament.break_duration : current.duration
  const next = tournament.levels.find(({ level, is_break }) => level > current.level && !is_break)
  return (
    <section className={classes.current}>
      <div>
        <span>{isBreak ? 'Перерыв' : `Уровень ${current.level}`}</span>
        {seconds !== null && <time className="figures">{formatDuration(seconds)}</time>}
      </div>
      {!isBreak && <b>{blindsOf(current)}</b>}
      {seconds !== null && (
        <Progress
          value={seconds && (100 * (length - seconds)) / length}
          size="sm"
          aria-label="Уровень прошёл"
        />
      )}
      {next && <small>Следующий: {blindsOf(next)}</small>}
    </section>
  )
}
