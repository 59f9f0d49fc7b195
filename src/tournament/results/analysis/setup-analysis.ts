import { profileFor } from './format-profiles.ts'

/** What is known of a tournament before it is played. */
export interface TournamentSetup {
  tournament_format: string
  /** Roubles. */
  buy_in: number
  starting_chips: number
  /** Infinite where the field has no limit. */
  max_players: number
}

export type RiskLevel = 'low' | 'medium' | 'high' | 'critical'

const riskLevel = (risk: number): RiskLevel => {
  if (risk > 60) return 'critical'
  if (risk > 40) return 'high'
  return risk > 20 ? 'medium' : 'low'
}

const VOLATILITY: Record<string, number> = { extreme: 0.9, high: 0.7 }
const SPEED_ADJUSTMENT: Record<string, number> = { 'ultra-fast': 0.7, fast: 0.85 }

/** Without a buy-in there may be no ratio at all; then none of the rules about it applies. */
function judgeStack(chipsPerRouble: number): [risk: number, warning: string] | undefined {
  if (chipsPerRouble < 50) return [15, 'Низкий чип-стек увеличивает фактор удачи']
  if (chipsPerRouble > 200) return [10, 'Слишком большой чип-стек может затянуть турнир']
  return undefined
}

const durationFactor = (chipsPerRouble: number) => {
  if (chipsPerRouble < 75) return 0.8
  return chipsPerRouble > 150 ? 1.3 : 1
}

/** Rates how a tournament is set up: how much luck decides, what to expect and what to change. */
export function analyzeTournament(setup: TournamentSetup) {
  const profile = profileFor(setup.tournament_format)
  const { speed, variance, skill_factor, luck_factor } = profile.characteristics
  const { min_players, ideal_duration, blind_structure } = profile.optimal_settings
  const chipsPerRouble = setup.starting_chips / setup.buy_in
  const likelyField = Math.floor(setup.max_players * 0.7)
  const isFieldSmall = likelyField < min_players

  const found = [
    judgeStack(chipsPerRouble),
    isFieldSmall && ([20, 'Мало игроков - низкая статистическая значимость'] as const),
    setup.buy_in < 500 && ([5, 'Низкий бай-ин может привести к более слабой игре'] as const),
  ].filter((one) => one !== undefined && one !== false)
  const risk = found.reduce((sum, [points]) => sum + points, luck_factor * 30)

  const reasons = [
    ...(luck_factor > 0.5 ? ['Увеличен контроль волатильности из-за высокого фактора удачи.'] : []),
    ...(speed in SPEED_ADJUSTMENT ? ['Снижены базовые очки из-за быстрого формата.'] : []),
  ]

  return {
    overall_score: Math.max(0, 100 - risk),
    risk_level: riskLevel(risk),
    warnings: [...profile.warnings, ...found.map(([, warning]) => warning)],
    predictions: {
      expected_duration: ideal_duration * durationFactor(chipsPerRouble),
      likely_field_size: likelyField,
      rating_volatility: VOLATILITY[variance] ?? 0.4,
      skill_vs_luck_ratio: skill_factor,
    },
    rps_adjustments: {
      suggested_profile: `${profile.name} Optimized`,
      custom_multipliers: {
        base_multiplier: skill_factor,
        luck_compensation: 1 - luck_factor,
        speed_adjustment: SPEED_ADJUSTMENT[speed] ?? 1,
      },
      /** Why they differ from the usual ones; empty where they don't. */
      reasoning: reasons.length ? [`Для формата ${profile.name}:`, ...reasons].join(' ') : '',
    },
    recommendations: [
      ...(chipsPerRouble < 75 ? ['Рассмотрите увеличение стартового стека до 75-100 бай-инов'] : []),
      ...(isFieldSmall ? [`Оптимальное количество игроков: ${min_players}+`] : []),
      ...(variance === 'extreme' ? ['Используйте повышенный контроль волатильности в RPS'] : []),
      `Рекомендуемая структура блайндов: ${blind_structure}`,
    ],
  }
}

export type AutoAnalysisResult = ReturnType<typeof analyzeTournament>
