/** How a format plays, and the rating settings that suit it. */
export interface FormatProfile {
  /**
   * Equals the key under which the profile stands in the table below.
   */
  id: string
  name: string
  category: 'standard' | 'turbo' | 'special'
  characteristics: {
    /**
     * The analysis turns this into a multiplier: 0.7 for ultra-fast, 0.85 for fast and 1 for the
     * others. The first two also add a sentence to its reasoning.
     */
    speed: 'slow' | 'medium' | 'fast' | 'ultra-fast'
    /**
     * Becomes the predicted rating volatility: 0.9 for extreme, 0.7 for high, otherwise 0.4.
     * Extreme also brings a recommendation of its own.
     */
    variance: 'low' | 'medium' | 'high' | 'extreme'
    /**
     * From 0 to 1. In each profile here it adds up to 1 with luck_factor, a sum that no type
     * enforces, so change both together.
     */
    skill_factor: number
    /**
     * Times 30 it is the risk that a tournament starts with: 0.25 gives 7.5 and 0.65 gives 19.5.
     * Above 0.5 the analysis also explains a stronger volatility control.
     */
    luck_factor: number
  }
  recommended_rps: {
    base_points: number
    /**
     * In per cent, unlike the weights, which are fractions: 15 is shown as 15%.
     */
    prize_coefficient: number
    position_weight: number
    /**
     * Not among the four settings that SetupRps sets side by side.
     */
    field_size_weight: number
    volatility_control: number
  }
  /**
   * Hold for the format whatever the setup; the analysis lists them before the warnings it finds
   * itself.
   */
  warnings: readonly string[]
  /**
   * The analysis scales ideal_duration by the stack: a freezeout's 240 minutes become 192 below 75
   * chips a rouble and 312 above 150.
   */
  optimal_settings: {
    /**
     * Compared with 70% of the seats, rounded down, not with the seats themselves. A minimum of 9
     * therefore needs 13 seats, since 12 give only 8.
     */
    min_players: number
    max_players: number
    /** Minutes. */
    ideal_duration: number
    starting_chips_multiplier: number
    /**
     * Goes word for word into the last recommendation.
     */
    blind_structure: string
  }
}

/**
 * A constant of its own because it serves twice, as an entry of the table and as the fallback in
 * profileFor. Both hand out the same object, so a change to it shows for unknown formats too.
 */
const FREEZEOUT: FormatProfile = {
  id: 'freezeout',
  name: 'Freezeout',
  category: 'standard',
  characteristics: { speed: 'medium', variance: 'medium', skill_factor: 0.75, luck_factor: 0.25 },
  recommended_rps: {
    base_points: 100,
    prize_coefficient: 15,
    position_weight: 0.4,
    field_size_weight: 0.3,
    volatility_control: 0.7,
  },
  warnings: [],
  optimal_settings: {
    min_players: 6,
    max_players: 180,
    ideal_duration: 240,
    starting_chips_multiplier: 100,
    blind_structure: 'standard',
  },
}

/**
 * Keys are compared exactly with a tournament's format. One that is missing, such as knockout,
 * raises no error but gets the freezeout's figures.
 */
export const TOURNAMENT_FORMAT_PROFILES: Readonly<Record<string, FormatProfile>> = {
  freezeout: FREEZEOUT,
  rebuy: {
    id: 'rebuy',
    name: 'Rebuy',
    category: 'standard',
    characteristics: { speed: 'medium', variance: 'high', skill_factor: 0.65, luck_factor: 0.35 },
    recommended_rps: {
      base_points: 120,
      prize_coefficient: 12,
      position_weight: 0.35,
      field_size_weight: 0.4,
      volatility_control: 0.8,
    },
    warnings: ['Высокая волатильность из-за ребаев', 'Требует корректировки RPS по количеству ребаев'],
    optimal_settings: {
      min_players: 8,
      max_players: 200,
      ideal_duration: 300,
      starting_chips_multiplier: 80,
      blind_structure: 'standard',
    },
  },
  turbo: {
    id: 'turbo',
    name: 'Turbo',
    category: 'turbo',
    characteristics: { speed: 'fast', variance: 'high', skill_factor: 0.55, luck_factor: 0.45 },
    recommended_rps: {
      base_points: 80,
      prize_coefficient: 18,
      position_weight: 0.3,
      field_size_weight: 0.5,
      volatility_control: 0.9,
    },
    warnings: ['Быстрые блайнды увеличивают фактор удачи', 'Сокращенное время для принятия решений'],
    optimal_settings: {
      min_players: 6,
      max_players: 120,
      ideal_duration: 120,
      starting_chips_multiplier: 100,
      blind_structure: 'turbo',
    },
  },
  'hyper-turbo': {
    id: 'hyper-turbo',
    name: 'Hyper Turbo',
    category: 'turbo',
    characteristics: { speed: 'ultra-fast', variance: 'extreme', skill_factor: 0.35, luck_factor: 0.65 },
    recommended_rps: {
      base_points: 60,
      prize_coefficient: 25,
      position_weight: 0.2,
      field_size_weight: 0.6,
      volatility_control: 1,
    },
    warnings: [
      'Экстремально высокий фактор удачи',
      'Минимальное время для скилла',
      'Не рекомендуется для серьезной оценки навыков',
    ],
    optimal_settings: {
      min_players: 6,
      max_players: 80,
      ideal_duration: 60,
      starting_chips_multiplier: 100,
      blind_structure: 'hyper-turbo',
    },
  },
  bounty: {
    id: 'bounty',
    name: 'Bounty',
    category: 'special',
    characteristics: { speed: 'medium', variance: 'high', skill_factor: 0.6, luck_factor: 0.4 },
    recommended_rps: {
      base_points: 110,
      prize_coefficient: 10,
      position_weight: 0.25,
      field_size_weight: 0.35,
      volatility_control: 0.85,
    },
    warnings: ['Изменённая стратегия из-за наград', 'Требует специальной обработки нокаутов'],
    optimal_settings: {
      min_players: 9,
      max_players: 150,
      ideal_duration: 240,
      starting_chips_multiplier: 100,
      blind_structure: 'standard',
    },
  },
  deepstack: {
    id: 'deepstack',
    name: 'Deepstack',
    category: 'standard',
    characteristics: { speed: 'slow', variance: 'low', skill_factor: 0.85, luck_factor: 0.15 },
    recommended_rps: {
      base_points: 130,
      prize_coefficient: 20,
      position_weight: 0.5,
      field_size_weight: 0.2,
      volatility_control: 0.6,
    },
    warnings: ['Длительные турниры требуют выносливости'],
    optimal_settings: {
      min_players: 8,
      max_players: 120,
      ideal_duration: 480,
      starting_chips_multiplier: 200,
      blind_structure: 'standard',
    },
  },
}

/** A format that has no profile of its own is played much like a freezeout. */
export const profileFor = (format: string) => TOURNAMENT_FORMAT_PROFILES[format] ?? FREEZEOUT
