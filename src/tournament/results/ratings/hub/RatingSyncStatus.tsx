/*
 * Shows the figures for a club or for everywhere, with a button that has the backend recount the
 * games. The time of the last update comes from a second query, the recent changes, and the same
 * time feeds a hook that raises a toast when newer results arrive while the card is open.
 */
import { Button } from '@mantine/core'
import { RefreshCw } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { unwrap } from '@/core/writing/write.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatDayTime, formatNumber } from '@/ui/text/format.ts'
import { useRatingFigures, useRecentChanges } from './queries.ts'

/** Whether games and wins fit the results, in a club or everywhere. */
export function RatingSyncStatus({ clubId }: { clubId?: string }) {
  const figures = useRatingFigures(clubId)
  const recent = useRecentChanges(clubId)
  // Relies on the recent changes arriving newest first. An empty list gives undefined, which the
  // card shows as no data once that query has settled.
  const latest = recent.data?.[0]?.created_at
  useToldOfResults(latest)
  // Without a club null is sent, so the recount isn't limited to one.
  const [sync, isSyncing] = useWrite(
    () => unwrap(backendClient.rpc('recount_games', { p_clan_id: clubId ?? null })),
    {
      done: ['Синхронизация завершена', 'RPS рейтинги игроков обновлены'],
      failed: 'Не удалось выполнить синхронизацию',
    },
  )
  return (
    <Card
      title="Статус синхронизации рейтинга"
      caption="Система синхронизации работает в реальном времени"
      actions={
        <Button variant="default" leftSection={<RefreshCw size={18} />} loading={isSyncing} onClick={sync}>
          Синхронизировать
        </Button>
      }
    >
      <QueryState
        query={figures}
        waiting={<WaitingState text="Загрузка данных синхронизации..." />}
        failed="Не удалось загрузить данные рейтинга"
      >
        {({ active_players, tournaments, games }) => (
          <Figures
            items={[
              ['Игроков', formatNumber(active_players)],
              ['Турниров', formatNumber(tournaments)],
              ['Игр сыграно', formatNumber(games)],
              [
                'Последнее обновление',
                latest ? formatDayTime(latest) : recent.isPending ? '…' : 'Нет данных',
              ],
            ]}
          />
        )}
      </QueryState>
    </Card>
  )
}

/** Says so when a tournament elsewhere has brought new results. */
function useToldOfResults(latest: string | undefined) {
  // A ref rather than state, because remembering the last time must not cause another render.
  const seen = useRef(latest)
  useEffect(() => {
    // Both times must be known, so the first load stays silent: undefined to 10:00 says nothing,
    // 10:00 to 10:05 raises the toast, and back to 10:00 is silent again. The strings are compared
    // as text, which gives time order only while they share one format.
    if (seen.current && latest && latest > seen.current)
      toast.info('RPS рейтинг обновлен', 'Данные синхронизированы в реальном времени')
    seen.current = latest
  }, [latest])
}
