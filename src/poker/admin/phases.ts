/**
 * Gives a hand's phase its colour, and gray to unlisted phases.
 */
const COLOURS: Partial<Record<string, string>> = {
  preflop: 'blue',
  flop: 'live',
  turn: 'yellow',
  river: 'orange',
  showdown: 'grape',
}

export const phaseColour = (phase: string) => COLOURS[phase] ?? 'gray'
