/** Figures that are the better the smaller they are: within the first limit they are good, within the second fair. */
export const colourByLimits = (value: number, good: number, fair: number) =>
  value <= good ? 'var(--live)' : value <= fair ? 'var(--warning)' : 'var(--danger)'

const GOOD_SCORE = 90
const FAIR_SCORE = 70

/** Scores from 0 to 100. */
export function rateScore(score: number) {
  if (score >= GOOD_SCORE) return { label: 'Отлично', color: 'live' }
  return score >= FAIR_SCORE
    ? { label: 'Хорошо', color: 'accent' }
    : { label: 'Требует внимания', color: 'danger' }
}
