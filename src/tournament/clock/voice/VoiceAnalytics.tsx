/*
 * Shows how voice commands fared: summary figures, charts and a short list of commands. The
 * query's rows go through QueryState into CommandAnalytics, which counts them once and passes the
 * same figures to the summary and to the charts. The charts load separately, so the rest can be
 * read while their code is on its way.
 */
import { Badge } from '@mantine/core'
import { Mic } from 'lucide-react'
import { lazy, Suspense } from 'react'
import { Figures } from '@/ui/Figures.tsx'
import { formatTime } from '@/ui/format.ts'
import { QueryState } from '@/ui/QueryState.tsx'
import { EmptyState, WaitingState } from '@/ui/States.tsx'
import { commandLabel, countCommands } from './command-figures.ts'
import { useVoiceCommands, type VoiceCommandLogEntry } from './queries.ts'
import classes from './VoiceAnalytics.module.css'
import panel from './VoicePanel.module.css'

/**
 * Has to stay at module level: made inside a component, it would be a new component on each render
 * and its content would be mounted anew.
 */
const VoiceCharts = lazy(() => import('./VoiceCharts.tsx'))

/**
 * Limits the list at the bottom only; the figures and charts count all the rows given.
 */
const LATEST = 10

/** How commands were understood. Without a tournament: all that the caller may read. */
export const VoiceAnalytics = ({ tournamentId }: { tournamentId: string | undefined }) => (
  <QueryState
    query={useVoiceCommands(tournamentId)}
    waiting={<WaitingState text="Загрузка аналитики..." />}
    empty={
      <EmptyState
        icon={Mic}
        title="Команд пока не было"
        text="Дайте первую на вкладке «Управление», и здесь появится статистика"
      />
    }
  >
    {(commands) => <CommandAnalytics commands={commands} />}
  </QueryState>
)

/**
 * The list takes the first ten rows as they come, so it shows the latest commands only if the
 * query gives the newest first. A time of null or 0 is left out of a row.
 */
function CommandAnalytics({ commands }: { commands: VoiceCommandLogEntry[] }) {
  const figures = countCommands(commands)
  return (
    <div className={classes.layout}>
      <section className={panel.card}>
        <h2>Аналитика голосового управления</h2>
        <Figures
          items={[
            ['Всего команд', figures.total],
            ['Успешность', `${figures.successPercent}%`],
            ['Среднее время', `${figures.averageMs}ms`],
            ['Типов команд', figures.kinds.length],
          ]}
        />
      </section>
      <Suspense fallback={<WaitingState />}>
        <VoiceCharts figures={figures} />
      </Suspense>
      <section className={panel.card}>
        <h2>Последние команды</h2>
        <ul className={classes.commands}>
          {commands.slice(0, LATEST).map(({ id, command, success, execution_time_ms, created_at }) => (
            <li key={id}>
              <Badge variant="light" color={success ? 'live' : 'danger'}>
                {success ? 'Успех' : 'Ошибка'}
              </Badge>
              <span>{commandLabel(command)}</span>
              {execution_time_ms ? <small>{execution_time_ms}ms</small> : null}
              <time>{formatTime(created_at)}</time>
            </li>
          ))}
        </ul>
      </section>
    </div>
  )
}
