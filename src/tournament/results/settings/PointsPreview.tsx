import { SimpleGrid } from '@mantine/core'
import { Eye } from 'lucide-react'
import { Card } from '@/ui/Card.tsx'
import { Figures } from '@/ui/Figures.tsx'
import { formatNumber, formatSigned } from '@/ui/format.ts'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { EmptyState } from '@/ui/States.tsx'
import { PointsChange } from '../PointsChange.tsx'
import type { RatingScenario } from './tournament-rps.ts'

export const PointsPreview = ({ scenarios }: { scenarios: RatingScenario[] }) => (
  <>
    <SectionHeading
      title="Предпросмотр изменений рейтинга"
      caption="Симуляция изменения рейтинга для различных результатов в турнире"
    />
    {scenarios.length ? (
      <SimpleGrid minColWidth="16rem" autoFlow="auto-fit" verticalSpacing="lg">
        {scenarios.map((scenario) => (
          <Card
            key={scenario.scenario}
            title={scenario.scenario}
            actions={<PointsChange points={scenario.totalChange} />}
          >
            <Figures
              isPlain
              items={[
                ['Базовые', formatSigned(scenario.basePoints)],
                ['Позиция', formatSigned(scenario.positionBonus)],
                ['Призовые', formatSigned(scenario.prizePoints)],
                ['Новый рейтинг', formatNumber(scenario.estimatedNewRating)],
              ]}
            />
          </Card>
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
