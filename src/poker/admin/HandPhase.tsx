import { Badge } from '@mantine/core'
import { Check } from 'lucide-react'
import type { HandStreet } from '../hands/hand-record.ts'
import { HAND_STREET_LABELS } from '../hands/words.ts'

const COLOURS: Record<HandStreet, string> = {
  preflop: 'blue',
  flop: 'live',
  turn: 'yellow',
  river: 'orange',
  showdown: 'grape',
}

/** Without a known one: before the flop. */
export const StreetBadge = ({ street }: { street: string | null }) => {
  const known = street && street in COLOURS ? (street as HandStreet) : 'preflop'
  return <Badge color={COLOURS[known]}>{HAND_STREET_LABELS[known]}</Badge>
}

interface HandPhaseProps {
  /** Without one its table waits. */
  hand?: { phase: string | null; completed_at: string | null; is_void: boolean | null }
  /** Where none stands before the hand. */
  hasSign?: boolean
}

/** How far a hand has come, or how it ended. */
export function HandPhase({ hand, hasSign }: HandPhaseProps) {
  if (!hand) return <Badge color="gray">Ожидание</Badge>
  if (hand.is_void) return <Badge color="warning">Отменена</Badge>
  if (hand.completed_at)
    return (
      <Badge color="gray" leftSection={hasSign && <Check size={12} aria-hidden />}>
        Завершена
      </Badge>
    )
  return <StreetBadge street={hand.phase} />
}
