/*
 * Works out a player's achievements from a fixed table of rules. Each rule carries its texts, a
 * target and a function that picks one number out of the player's totals and measures.
 * `buildAchievements` runs that function, compares the number with the target and returns plain
 * objects ready to be shown, storing nothing.
 */
import type { PlayerSummary } from './queries.ts'

export interface Achievement {
  id: string
  icon: string
  title: string
  description?: string
  unlocked: boolean
  /** Never more than `maxProgress`. */
  progress: number
  maxProgress: number
}

interface Totals {
  wins: number
  games_played: number
  elo_rating: number
}

type Measures = Pick<PlayerSummary, 'topThree' | 'bestGain' | 'winStreak'>

type Rule = [
  id: string,
  icon: string,
  title: string,
  description: string,
  target: number,
  measure: (totals: Totals & Measures) => number,
]

/**
 * The order here is the order of the returned list. The target also becomes `maxProgress`, so it
 * has to agree with the number named in the description.
 */
const RULES: readonly Rule[] = [
  ['first_win', '🏆', 'Первая победа', 'Выиграйте первый турнир', 1, ({ wins }) => wins],
  ['veteran', '⭐', 'Ветеран', 'Сыграйте 50 турниров', 50, ({ games_played }) => games_played],
  ['champion', '👑', 'Чемпион', 'Выиграйте 10 турниров', 10, ({ wins }) => wins],
  ['consistent', '📊', 'Стабильный', 'Финишируйте в топ-3 двадцать раз', 20, ({ topThree }) => topThree],
  [
    'rising_star',
    '📈',
    'Восходящая звезда',
    'Получите 100+ рейтинга за турнир',
    100,
    ({ bestGain }) => bestGain,
  ],
  ['win_streak', '🔥', 'В ударе', 'Выиграйте 3 турнира подряд', 3, ({ winStreak }) => winStreak],
  ['elite', '💎', 'Элитный игрок', 'Достигните 2000+ рейтинга', 2000, ({ elo_rating }) => elo_rating],
  ['grinder', '⚡', 'Гриндер', 'Сыграйте 100 турниров', 100, ({ games_played }) => games_played],
]

/** What a player has achieved, by his totals and by what his results come to. */
export const buildAchievements = (totals: Totals, measures: Measures): Achievement[] =>
  RULES.map(([id, icon, title, description, maxProgress, measure]) => {
    // Totals and measures are merged, so a rule can read from either without knowing where a
    // number comes from.
    const reached = measure({ ...totals, ...measures })
    // Capped for display: 14 wins against a target of 10 give a progress of 10 and unlocked, 7
    // wins give 7 and still locked.
    const progress = Math.min(reached, maxProgress)
    return { id, icon, title, description, unlocked: reached >= maxProgress, progress, maxProgress }
  })
