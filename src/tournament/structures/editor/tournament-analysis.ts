import { type LevelValues, totalLevels } from '../levels/levels.ts'

interface AnalysedTournament {
  starting_chips: number
  participation_fee: number
  max_players: number
  tournament_format: string
}

function stackPoints(chipsPerRouble: number): number {
  if (chipsPerRouble >= 100) return 30
  if (chipsPerRouble >= 75) return 20
  return chipsPerRouble >= 50 ? 10 : -10
}

function fieldPoints(maxPlayers: number): number {
  if (!maxPlayers || maxPlayers >= 20) return 10
  return maxPlayers >= 10 ? 5 : 0
}

const VERDICTS = [
  { from: 80, verdict: 'Отлично', band: 'excellent' },
  { from: 60, verdict: 'Хорошо', band: 'good' },
  { from: 40, verdict: 'Средний риск', band: 'fair' },
  { from: 0, verdict: 'Высокий риск', band: 'poor' },
] as const

/** How fast the blinds rise, by the mean length of a level; undefined without levels. */
export function structurePace(rows: readonly LevelValues[]): 'Быстрая' | 'Средняя' | 'Медленная' | undefined {
  const played = rows.filter((row) => !row.is_break)
  if (!played.length) return undefined
  const minutes = totalLevels(played).minutes / played.length
  if (minutes <= 12) return 'Быстрая'
  return minutes <= 15 ? 'Средняя' : 'Медленная'
}

/** Judges a tournament's settings: the deeper the stack for the money, the more skill decides. */
export function analyseTournament(tournament: AnalysedTournament) {
  const chipsPerRouble = tournament.starting_chips / Math.max(1, tournament.participation_fee)
  const formatPoints = tournament.tournament_format === 'freezeout' ? 5 : 0
  const depth = stackPoints(chipsPerRouble)
  const points = 50 + depth + fieldPoints(tournament.max_players) + formatPoints
  const score = Math.min(100, Math.max(0, points))
  const { verdict, band } = VERDICTS.find(({ from }) => score >= from) ?? VERDICTS[3]
  return {
    score,
    verdict,
    band,
    /** Per cent of the outcome that skill decides; luck has the rest. */
    skill: 65 + depth,
    chipsPerRouble: Math.round(chipsPerRouble),
    isShallow: chipsPerRouble < 50,
    wantsDeeperStack: chipsPerRouble < 75,
  }
}
