import { Text } from '@mantine/core'
import { Card } from '@/ui/Card.tsx'
import { PlainTable } from '@/ui/PlainTable.tsx'
import { useRatingSystemConfig } from '../use-rating-settings.ts'
import type { FormatProfile } from './format-profiles.ts'
import { ShareBar } from './ShareBar.tsx'
import type { AutoAnalysisResult } from './setup-analysis.ts'

interface SetupRpsProps {
  adjustments: AutoAnalysisResult['rps_adjustments']
  profile: FormatProfile | undefined
}

const MULTIPLIERS = {
  base_multiplier: 'Базовый множитель',
  luck_compensation: 'Поправка на удачу',
  speed_adjustment: 'Поправка на скорость',
} as const

type Multiplier = keyof typeof MULTIPLIERS

/** Rating settings that would suit the format, beside those that all tournaments have. */
export function SetupRps({ adjustments, profile }: SetupRpsProps) {
  const { config } = useRatingSystemConfig()
  const { suggested_profile, reasoning, custom_multipliers } = adjustments
  return (
    <>
      <Card title="Рекомендации по RPS" caption={`Рекомендуемый профиль: ${suggested_profile}`}>
        {reasoning && <Text>{reasoning}</Text>}
        {(Object.keys(MULTIPLIERS) as Multiplier[]).map((key) => (
          <ShareBar key={key} label={MULTIPLIERS[key]} share={custom_multipliers[key]} />
        ))}
      </Card>
      {profile && (
        <PlainTable>
          <thead>
            <tr>
              <th aria-label="Параметр" />
              <th data-figure>Рекомендуемые параметры</th>
              <th data-figure>Текущие параметры</th>
            </tr>
          </thead>
          <tbody>
            {compare(profile.recommended_rps, config).map(([label, recommended, current]) => (
              <tr key={label}>
                <td>{label}</td>
                <td data-figure>{recommended}</td>
                <td data-figure>{current}</td>
              </tr>
            ))}
          </tbody>
        </PlainTable>
      )}
    </>
  )
}

const compare = (
  recommended: FormatProfile['recommended_rps'],
  current: ReturnType<typeof useRatingSystemConfig>['config'],
) => [
  ['Базовые очки', recommended.base_points, current.base_points],
  ['Призовой коэффициент', `${recommended.prize_coefficient}%`, `${current.prize_coefficient}%`],
  ['Вес позиции', recommended.position_weight, current.weights.position_weight],
  ['Контроль волатильности', recommended.volatility_control, current.volatility_control],
]
