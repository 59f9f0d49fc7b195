import { TrendingUp } from 'lucide-react'
import { Card } from '@/ui/Card.tsx'
import { formatDayTime, formatNumber } from '@/ui/format.ts'
import { PlaceBadge } from '@/ui/PlaceBadge.tsx'
import { PointsChange } from '@/ui/PointsChange.tsx'
import { QueryState } from '@/ui/QueryState.tsx'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import { EmptyState, WaitingRows } from '@/ui/States.tsx'
import { useRecentChanges } from './queries.ts'

export const RecentChanges = ({ clubId }: { clubId?: string }) => (
  <Card title="Последние изменения рейтинга">
    <QueryState
      query={useRecentChanges(clubId)}
      waiting={<WaitingRows />}
      empty={<EmptyState icon={TrendingUp} title="Изменений рейтинга пока нет" />}
    >
      {(changes) => (
        <RowList rows={changes}>
          {(change) => (
            <Row
              key={change.id}
              leading={<PlaceBadge place={change.place} />}
              title={change.player_name ?? 'Неизвестный'}
              caption={[
                change.tournament_name ?? 'Турнир',
                formatDayTime(change.created_at),
                Boolean(change.knockouts) && `🥊 ${change.knockouts} (+${change.bounties})`,
              ]
                .filter(Boolean)
                .join(' · ')}
              figure={
                <>
                  <PointsChange points={change.elo_change} />
                  <br />
                  <small>
                    {formatNumber(change.elo_before)} → {formatNumber(change.elo_after)}
                  </small>
                </>
              }
            />
          )}
        </RowList>
      )}
    </QueryState>
  </Card>
)
