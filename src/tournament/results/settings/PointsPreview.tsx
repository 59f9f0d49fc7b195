/*
 * Draws one card for each rating scenario it is given, with the points it is made of and the
 * rating it would lead to. It computes no ratings itself, and an empty list gives a hint to choose
 * a tournament.
 */
import { Badge, SimpleGrid } from '@mantine/core'
import { Eye } from 'lucide-react'
import type { CSSProperties } from 'react'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Facts } from '@/ui/figures/Facts.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatNumber, formatSigned, plural } from '@/ui/text/format.ts'
import classes from './PointsPreview.module.css'
import type { RatingScenario } from './tournament-rps.ts'

/**
 * The scenario's title is also its React key, so titles must differ. The index goes to the
 * stylesheet as a custom property, which CSSProperties does not know, hence the cast. The plus
 * before the three parts is plain text, so they are expected not to be negative; only the total is
 * given its sign by formatSigned, and a total of 0 has the colour of a loss.
 */
export const PointsPreview = ({ scenarios }: { scenarios: RatingScenario[] }) => (
  <>
    <SectionHeading
      title="Предпросмотр изменений рейтинга"
      caption="Симуляция изменения рейтинга для различных результатов в турнире"
    />
    {scenarios.length ? (
      <SimpleGrid minColWidth="16rem" autoFlow="auto-fit" verticalSpacing="lg">
        {scenarios.map((scenario, index) => (
          <div
            key={scenario.scenario}
            className={classes.scenario}
            style={{ '--index': index } as CSSProperties}
          >
            <Card
              title={scenario.scenario}
              actions={
                <Badge size="lg" color={scenario.totalChange > 0 ? 'live' : 'danger'}>
                  {formatSigned(scenario.totalChange)}{' '}
                  {plural(scenario.totalChange, ['очко', 'очка', 'очков'])}
                </Badge>
              }
            >
              <Facts
                items={[
                  ['Базовые', `+${formatNumber(scenario.basePoints)}`],
                  ['Позиция', `+${formatNumber(scenario.positionBonus)}`],
                  ['Призовые', `+${formatNumber(scenario.prizePoints)}`],
                  ['Новый рейтинг', formatNumber(scenario.estimatedNewRating)],
                ]}
              />
            </Card>
          </div>
        ))}
      </SimpleGrid>
    ) : (
      <EmptyState
        icon={Eye}
        title="Нет данных для предпросмотра"
        text="Выберите турнир и настройте параметры для просмотра влияния на рейтинг"
      />
    )}
  </>
)
