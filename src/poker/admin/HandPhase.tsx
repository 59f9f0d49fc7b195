import { Badge } from '@mantine/core'
import type { HandStreet } from '../hands/hand-record.ts'
import { HAND_STREET_LABELS } from '../hands/words.ts'

const COLOURS: Record<HandStreet, string> = {
  preflop: 'blue',
  flop: 'live',
  turn: 'yellow',
  river: 'orange',
  showdown: 'grape',
}

interface HandPhaseProps {
  /** Without one its table waits. */
  hand?: { phase: string | null; completed_at: string | null; is_void: boolean | null }
}

function readPhase({ hand }: HandPhaseProps): [label: string, colour: string] {
  if (!hand) return ['Ожидание', 'gray']
  if (hand.is_void) return ['Отменена', 'warning']
  if (hand.completed_at) return ['Завершена', 'gray']
  const street = hand.phase as HandStreet
  return [HAND_STREET_LABELS[street], COLOURS[street]]
}

/** How far a hand has come, or how it ended. */
export function HandPhase(props: HandPhaseProps) {
  const [label, colour] = readPhase(props)
  return <Badge color={colour}>{label}</Badge>
}
