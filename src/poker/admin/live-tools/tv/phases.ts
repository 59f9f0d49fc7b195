/**
 * Gives the label for a hand's phase; an unlisted phase appears in capitals.
 */
const PHASES: Partial<Record<string, string>> = {
  preflop: 'PREFLOP',
  flop: 'FLOP',
  turn: 'TURN',
  river: 'RIVER',
  showdown: 'SHOWDOWN',
  waiting: 'ОЖИДАНИЕ',
}

export const phaseLabel = (phase: string) => PHASES[phase] ?? phase.toUpperCase()
