/*
 * Lists the players who gained most, in the order received, each with a place and a link to his
 * profile over all clubs. Nothing is sorted here: the place is the player's index in risers plus
 * one, so the list has to arrive with the largest gain first. Equal gains still get successive
 * places, such as 2 and 3. An empty list shows a message inside the same card.
 */
import { Text } from '@mantine/core'
import type { ReactNode } from 'react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { PointsChange } from '@/ui/marks/PointsChange.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { crossProfileOf } from './CrossRatingRow.tsx'
import type { CrossRatingOverview } from './queries.ts'

/**
 * Risers takes its type from the overview, so a change to that query's result reaches this card at
 * compile time.
 */
interface MonthRisersProps extends Pick<CrossRatingOverview, 'risers'> {
  /** Beside the title. */
  actions?: ReactNode
}

/** Who gained most in the last month. */
export const MonthRisers = ({ risers, actions }: MonthRisersProps) => (
  <Card level={2} title="Рост за месяц" actions={actions}>
    {risers.length ? (
      <RowList rows={risers}>
        {(player) => (
          <Row
            key={player.id}
            leading={
              <>
                <PlaceBadge place={risers.indexOf(player) + 1} />
                <PlayerAvatar player={player} />
              </>
            }
            title={
              <Text span inherit lineClamp={2}>
                {player.name}
              </Text>
            }
            figure={<PointsChange points={player.month_change} />}
            to={crossProfileOf(player)}
          />
        )}
      </RowList>
    ) : (
      <EmptyState title="Нет данных за месяц" />
    )}
  </Card>
)
