/*
 * Shows two cards, one with the predictions for a tournament and one with figures from past
 * tournaments of its format. Both arrive as props, and nothing is loaded here. The history card
 * has a fallback text, so the predictions can be shown without any history.
 */
import { Badge, Text } from '@mantine/core'
import { Facts } from '@/ui/figures/Facts.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, formatNumber, PLAYERS } from '@/ui/text/format.ts'
import type { History } from './history.ts'
import { ShareBar } from './ShareBar.tsx'
import type { AutoAnalysisResult } from './setup-analysis.ts'

interface SetupForecastProps {
  predictions: AutoAnalysisResult['predictions']
  /**
   * Undefined and a history of 0 tournaments are treated alike: both give the text that there is
   * no data.
   */
  history: History | undefined
}

/**
 * Word forms that `counted` picks from by number; the last two coincide in Russian: 1 завершенный,
 * 3 завершенных, 5 завершенных.
 */
const FINISHED = ['завершенный', 'завершенных', 'завершенных'] as const

export function SetupForecast({ predictions, history }: SetupForecastProps) {
  const { expected_duration, likely_field_size, rating_volatility, skill_vs_luck_ratio } = predictions
  // The expected field can be infinite when the tournament has no player limit, so it is tested
  // before a number is put into words. The duration is rounded to whole minutes: 187.6 reads "188
  // мин".
  return (
    <>
      <Card title="Прогнозы турнира">
        <Figures
          items={[
            ['Ожидаемая длительность', `${Math.round(expected_duration)} мин`],
            [
              'Ожидаемое поле',
              Number.isFinite(likely_field_size) ? counted(likely_field_size, PLAYERS) : 'Без ограничения',
            ],
          ]}
        />
        <ShareBar label="Волатильность рейтинга" share={rating_volatility} />
        <ShareBar label="Соотношение навык/удача" share={skill_vs_luck_ratio} />
      </Card>
      <Card title="Исторические данные">
        {history?.tournaments ? (
          <Facts
            items={[
              ['Проанализировано турниров', formatNumber(history.tournaments)],
              ['Средний размер поля', formatNumber(history.averageField)],
              [
                'Форматы этого типа',
                <Badge key="finished" variant="default">
                  {counted(history.tournaments, FINISHED)}
                </Badge>,
              ],
            ]}
          />
        ) : (
          <Text c="dimmed">Нет исторических данных для этого формата</Text>
        )}
      </Card>
    </>
  )
}
