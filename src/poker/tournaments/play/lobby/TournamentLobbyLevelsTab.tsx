/*
 * Shows the blind structure in the lobby: a panel for the level in play with its clock, and below
 * it a table of all levels. The current level is looked up by its number, and without a match
 * there is no panel. Without any levels a message takes the place of the table. Only the panel
 * uses the clock, so its ticks don't render the table again.
 */
import { Badge, Progress, Stack } from '@mantine/core'
import { Coffee } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { PlainTable } from '@/ui/tables/PlainTable.tsx'
import { formatDuration, formatNumber } from '@/ui/text/format.ts'
import { toMinutes } from '../../facts.ts'
import type { OnlineTournament } from '../../queries.ts'
import tables from '../../Tables.module.css'
import { useLevelTime } from '../use-level-time.ts'
import classes from './TournamentLobby.module.css'

type Level = OnlineTournament['levels'][number]

/**
 * Reads like 100/200 (ante 25); an ante of 0 is left out.
 */
const blindsOf = ({ small_blind, big_blind, ante }: Level) =>
  `${formatNumber(small_blind)}/${formatNumber(big_blind)}${ante ? ` (ante ${formatNumber(ante)})` : ''}`

/** The level in play with what is left of it, and all others. */
export function TournamentLobbyLevelsTab({ tournament }: { tournament: OnlineTournament }) {
  const { levels, current_level } = tournament
  // A null current_level matches nothing here, and the table gets 0 in its place, so that levels
  // from 1 up are marked neither as current nor as passed.
  const current = levels.find(({ level }) => level === current_level)
  return (
    <Stack gap="md">
      {current && <Current tournament={tournament} current={current} />}
      {levels.length ? (
        <Levels levels={levels} currentLevel={current_level ?? 0} />
      ) : (
        <EmptyState title="Структура блайндов не задана" />
      )}
    </Stack>
  )
}

/** All at once, each with what has become of it; the one in play comes into sight. */
function Levels({ levels, currentLevel }: { levels: Level[]; currentLevel: number }) {
  // Belongs to the row of the current level alone. When the level changes, React moves it to the
  // new row before the effect runs, so the effect scrolls to the right one.
  const current = useRef<HTMLTableRowElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: again with each level
  useEffect(() => {
    // While no row matches the level the ref is null, and nothing scrolls.
    current.current?.scrollIntoView({ block: 'center', behavior: 'smooth' })
  }, [currentLevel])
  // The status follows from comparing numbers: with level 3 in play, 1 and 2 are passed and 4 has
  // no badge yet.
  return (
    <PlainTable>
      <thead>
        <tr>
          <th>Уровень</th>
          <th>Блайнды</th>
          <th>Анте</th>
          <th>Время</th>
          <th>Статус</th>
        </tr>
      </thead>
      <tbody>
        {levels.map(({ level, is_break, small_blind, big_blind, ante, duration }) => (
          <tr
            key={level}
            ref={level === currentLevel ? current : undefined}
            className={tables.row}
            aria-current={level === currentLevel || undefined}
            data-break={is_break || undefined}
          >
            <td>{is_break ? <Coffee size={16} aria-hidden /> : level}</td>
            <td>{is_break ? 'Перерыв' : `${formatNumber(small_blind)}/${formatNumber(big_blind)}`}</td>
            <td>{ante && !is_break ? formatNumber(ante) : '—'}</td>
            <td>{toMinutes(duration)} мин</td>
            <td>
              {level === currentLevel && <Badge variant="filled">Сейчас</Badge>}
              {level < currentLevel && <Badge color="gray">Пройден</Badge>}
            </td>
          </tr>
        ))}
      </tbody>
    </PlainTable>
  )
}

function Current({ tournament, current }: { tournament: OnlineTournament; current: Level }) {
  // Null hides both the clock and the bar, while 0 still shows them.
  const seconds = useLevelTime(tournament)
  // A break is either an entry of its own in the levels or a status of the tournament during an
  // ordinary level.
  const isBreak = current.is_break || tournament.status === 'break'
  // The bar needs the full length of what the clock counts down: break_duration for a break that
  // is only a status, and otherwise the level's own duration. With a length of 600 and 150 seconds
  // left it stands at 75.
  const length =
    tournament.status === 'break' && !current.is_break ? tournament.break_duration : current.duration
  // Skips breaks, so that the line below tells blinds that will be played. The first match is
  // taken, which relies on the levels being in ascending order.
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
