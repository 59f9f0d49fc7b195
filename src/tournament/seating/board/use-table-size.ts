import { useState } from 'react'
import { DEFAULT_PLAYERS_PER_TABLE } from '../seats/seats.ts'

interface Choice {
  size: number
  /** What the tournament said when the director chose. */
  instead: number
  /** Players were seated by it; the tournament will say so any moment. */
  isSent?: boolean
}

/** Seats per table as the tournament says, or as this board has chosen for the first seating. */
export function useTableSize(stored: number | null, isSeated: boolean) {
  const recorded = stored ?? DEFAULT_PLAYERS_PER_TABLE
  const [choice, setChoice] = useState<Choice | null>(null)
  const holds = choice?.instead === recorded && (!isSeated || choice.isSent)
  return {
    playersPerTable: holds ? choice.size : recorded,
    choose: (size: number) => setChoice({ size, instead: recorded }),
    markSent: (isSent: boolean) => setChoice((chosen) => chosen && { ...chosen, isSent }),
  }
}
