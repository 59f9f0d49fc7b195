/*
 * Lists the latest results as rows with the place, the player, the change in points and the rating
 * before and after it. Rows keep the order in which the query returns them, and the query's state
 * decides between waiting rows, the empty message and the list.
 */
import { TrendingUp } from 'lucide-react'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { PointsChange } from '@/ui/marks/PointsChange.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { FactLine } from '@/ui/text/FactLine.tsx'
import { formatDayTime, formatNumber } from '@/ui/text/format.ts'
import { useRecentChanges } from './queries.ts'

/**
 * The query hook runs within the JSX but on every render, so the order of hooks holds. A missing
 * player or tournament name gets a general word instead. Knockouts of 0 or null become false
 * rather than a printed 0, while 2 knockouts with bounties of 50 read 🥊 2 (+50).
 */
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
              caption={
                <FactLine
                  facts={[
                    change.tournament_name ?? 'Турнир',
                    formatDayTime(change.created_at),
                    Boolean(change.knockouts) && `🥊 ${change.knockouts} (+${formatNumber(change.bounties)})`,
                  ]}
                />
              }
              figure={
                <>
                  <PointsChange points={change.elo_change} />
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
