/*
 * Renders one analysis in two blocks: a card with the suggested profile, its reasons and a bar for
 * each multiplier, and a table that sets a format's recommended figures beside the current ones.
 * The analysis and the profile arrive as props, while the current settings come from a hook. The
 * rows are paired by a helper, so the table itself knows nothing of single settings.
 */
import { Text } from '@mantine/core'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PlainTable } from '@/ui/tables/PlainTable.tsx'
import { useRatingSystemConfig } from '../use-rating-settings.ts'
import type { FormatProfile } from './format-profiles.ts'
import { ShareBar } from './ShareBar.tsx'
import type { AutoAnalysisResult } from './setup-analysis.ts'

interface SetupRpsProps {
  adjustments: AutoAnalysisResult['rps_adjustments']
  /**
   * Without a profile the comparison table is left out; the card is still shown.
   */
  profile: FormatProfile | undefined
}

/** base_multiplier → Base Multiplier */
const inWords = (key: string) =>
  key.replaceAll('_', ' ').replace(/\b[a-z]/g, (letter) => letter.toUpperCase())

/** Rating settings that would suit the format, beside those that all tournaments have. */
export function SetupRps({ adjustments, profile }: SetupRpsProps) {
  const { config } = useRatingSystemConfig()
  // The keys of custom_multipliers become the bars' labels, so a multiplier added to the analysis
  // gets a bar by itself. Its value has to be a share: 0.75 shows as 75%.
  const { suggested_profile, reasoning, custom_multipliers } = adjustments
  return (
    <>
      <Card title="Рекомендации по RPS" caption={`Рекомендуемый профиль: ${suggested_profile}`}>
        {reasoning && <Text>{reasoning}</Text>}
        {Object.entries(custom_multipliers).map(([key, share]) => (
          <ShareBar key={key} label={`${inWords(key)}:`} share={share} />
        ))}
      </Card>
      {profile && (
        <PlainTable>
          <thead>
            <tr>
              <th aria-label="Параметр" />
              <th data-figure>Рекомендуемые параметры:</th>
              <th data-figure>Текущие параметры:</th>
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

/**
 * A row is label, recommended, current. The label is also the React key, so no two may be alike.
 */
const compare = (
  recommended: FormatProfile['recommended_rps'],
  current: ReturnType<typeof useRatingSystemConfig>['config'],
) => [
  ['Базовые очки:', recommended.base_points, current.base_points],
  ['Призовой коэффициент:', `${recommended.prize_coefficient}%`, `${current.prize_coefficient}%`],
  ['Вес позиции:', recommended.position_weight, current.weights.position_weight],
  ['Контроль волатильности:', recommended.volatility_control, current.volatility_control],
]
