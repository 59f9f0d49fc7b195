/*
 * Turns a player's figures into a list of achievements with their progress, by running one table
 * of rules over them. The win rate is worked out here and joined to the given figures; each rule
 * then picks one measure and sets it against its target. The list keeps the order of the table.
 */
import type { Achievement } from '../achievements.ts'

interface Measures {
  wins: number
  games: number
  rating: number
  topThree: number
  bestGain: number
  /** In per cent. */
  winRate: number
}

/**
 * The target is both the bar to reach and the maxProgress handed on. A rule without leastGames
 * holds from no games on.
 */
type Rule = [
  id: string,
  icon: string,
  title: string,
  target: number,
  measure: (measures: Measures) => number,
  leastGames?: number,
]

const RULES: readonly Rule[] = [
  ['first_win', '🏆', 'Первая победа', 1, ({ wins }) => wins],
  ['triple_win', '🥇', 'Триумфатор', 3, ({ wins }) => wins],
  ['champion', '👑', 'Чемпион', 10, ({ wins }) => wins],
  ['active', '♠️', 'Активный', 3, ({ games }) => games],
  ['regular', '♥️', 'Регуляр', 10, ({ games }) => games],
  ['veteran', '⭐', 'Ветеран', 25, ({ games }) => games],
  ['legend', '🌟', 'Легенда', 50, ({ games }) => games],
  ['grinder', '⚡', 'Гриндер', 100, ({ games }) => games],
  ['podium', '🥉', 'На подиуме', 3, ({ topThree }) => topThree],
  ['consistent', '📊', 'Стабильный', 10, ({ topThree }) => topThree],
  ['growth', '🌱', 'Рост', 500, ({ rating }) => rating],
  ['top_player', '🚀', 'Топ игрок', 1000, ({ rating }) => rating],
  ['elite', '💎', 'Элита', 1500, ({ rating }) => rating],
  ['master', '🎓', 'Мастер', 2000, ({ rating }) => rating],
  ['rising_star', '📈', 'Восходящая звезда', 50, ({ bestGain }) => bestGain],
  ['big_win', '💰', 'Большой выигрыш', 100, ({ bestGain }) => bestGain],
  ['accurate', '🎯', 'Меткий', 40, ({ winRate }) => winRate, 3],
  ['hot_streak', '🔥', 'В ударе', 60, ({ winRate }) => winRate, 5],
]

/** The eighteen of the dialog over a ranking; a player's own pages have a list of their own. */
export function buildModalAchievements(measures: Omit<Measures, 'winRate'>): Achievement[] {
  const { wins, games } = measures
  // Without games the rate is 0, as 0 / 0 would give NaN and spoil the progress.
  const all = { ...measures, winRate: games ? (100 * wins) / games : 0 }
  return RULES.map(([id, icon, title, maxProgress, measure, leastGames = 0]) => {
    // Kept unrounded for the comparison. One win in two games reaches 50 of 40, so the progress is
    // a full 40, but two games are fewer than three and it stays locked.
    const reached = measure(all)
    return {
      id,
      icon,
      title,
      unlocked: reached >= maxProgress && games >= leastGames,
      progress: Math.round(Math.min(reached, maxProgress)),
      maxProgress,
    }
  })
}
