import { Badge } from '@mantine/core'
import { TrendingUp } from 'lucide-react'
import { Card } from '@/ui/Card.tsx'
import { formatDayTime, formatNumber } from '@/ui/format.ts'
import { PointsChange } from '@/ui/PointsChange.tsx'
import { QueryState } from '@/ui/QueryState.tsx'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import { EmptyState, WaitingRows } from '@/ui/States.tsx'
import { useRecentChanges } from './queries.ts'

export const RecentChanges = ({ clanId }: { clanId?: string }) => (
  <Card title="Последние изменения рейтинга">
    <QueryState
      query={useRecentChanges(clanId)}
      waiting={<WaitingRows />}
      empty={<EmptyState icon={TrendingUp} title="Изменений рейтинга пока нет" />}
    >
      {(changes) => (
        <RowList rows={changes}>
          {(change) => (
            <Row
              key={change.id}
              title={
                <>
                  {change.player_name ?? 'Неизвестный'}{' '}
                  {Boolean(change.place) && <Badge variant="default">{change.place}-е место</Badge>}{' '}
                  {Boolean(change.knockouts) && (
                    <Badge variant="default">
                      🥊 {change.knockouts} (+{change.bounties})
                    </Badge>
                  )}
                </>
              }
              caption={`${change.tournament_name ?? 'Турнир'} • ${formatDayTime(change.created_at)}`}
              figure={
                <>
                  <small>
                    {formatNumber(change.elo_before)} → {formatNumber(change.elo_after)}
                  </small>{' '}
                  <PointsChange points={change.elo_change} />
                </>
              }
            />
          )}
        </RowList>
      )}
    </QueryState>
  </Card>
)
