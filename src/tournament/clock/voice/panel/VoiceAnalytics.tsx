/*
 * Turns the log of voice commands into totals, charts and a short list of the latest entries. The
 * query wrapper deals with waiting and with an empty log, so the inner component starts from
 * loaded commands. It counts them once per render and hands the same figures to the cards and to
 * the charts, which keeps the two in agreement.
 */
import { Badge } from '@mantine/core'
import { Mic } from 'lucide-react'
import { Suspense } from 'react'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingState } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatTime } from '@/ui/text/format.ts'
import { commandLabel, countCommands } from '../command-figures.ts'
import { useVoiceCommands, type VoiceCommandLogEntry } from '../queries.ts'
import classes from './VoiceAnalytics.module.css'

/**
 * Made once, outside the components: made during a render, it would be a new component type each
 * time, and React would mount the charts anew.
 */
const VoiceCharts = lazyPart(() => import('./VoiceCharts.tsx'))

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

function CommandAnalytics({ commands }: { commands: VoiceCommandLogEntry[] }) {
  // The counts cover the whole list passed in, not only the entries shown at the bottom.
  const figures = countCommands(commands)
  // Suspense wraps the charts alone, so the totals and the latest commands are readable while the
  // chart module loads. The list takes the first ten entries as they come, so the order of the
  // query decides which ones count as latest. A duration of 0 or null leaves the caption out.
  return (
    <div className={classes.layout}>
      <Card title="Аналитика голосового управления">
        <Figures
          items={[
            ['Всего команд', figures.total],
            ['Успешность', `${figures.successPercent}%`],
            ['Среднее время', `${figures.averageMs}ms`],
            ['Типов команд', figures.kinds.length],
          ]}
        />
      </Card>
      <Suspense fallback={<WaitingState />}>
        <VoiceCharts figures={figures} />
      </Suspense>
      <Card title="Последние команды">
        <RowList rows={commands.slice(0, LATEST)}>
          {({ id, command, success, execution_time_ms, created_at }) => (
            <Row
              key={id}
              leading={<Badge color={success ? 'live' : 'danger'}>{success ? 'Успех' : 'Ошибка'}</Badge>}
              title={commandLabel(command)}
              caption={execution_time_ms ? `${execution_time_ms}ms` : undefined}
              figure={formatTime(created_at)}
            />
          )}
        </RowList>
      </Card>
    </div>
  )
}
