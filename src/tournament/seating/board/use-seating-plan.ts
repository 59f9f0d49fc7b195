import { useEffect, useState } from 'react'
import type { Message } from '@/core/writing/messages.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { findEmptiedTables, type SeatChange } from '../seats/seating.ts'
import { getTableNumber, type SeatedEntry } from '../seats/seats.ts'
import type { PlanKind } from './board-texts.ts'
import { isOvertaken, listMoves, type SeatMove } from './moves.ts'

/** A new seating, first to be looked at and then to be stored. */
export interface SeatingPlan {
  kind: PlanKind
  /** What it is for, and perhaps why. */
  title: Message
  moves: SeatMove[]
  /** The players as they sat when it was made. */
  seen: SeatedEntry[]
  /** It has been applied, and the tables show it. */
  isStored: boolean
  /** Its answer has yet to come. */
  isOnItsWay?: boolean
}

/** Plans that seat everybody anew; the tables themselves show them better than a list. */
const FOR_ALL: PlanKind[] = ['seatAll', 'finalTable']

export const isForAll = ({ kind }: SeatingPlan) => FOR_ALL.includes(kind)

export const toChanges = ({ moves }: SeatingPlan): SeatChange[] =>
  moves.map(({ playerId, to }) => ({ player_id: playerId, seat_number: to }))

/** Whether a plan, had it known of him, would have moved somebody too: it seats everybody, or all others leave his table. */
function wouldMove(plan: SeatingPlan, playersPerTable: number) {
  const emptied = findEmptiedTables(plan.seen, toChanges(plan), playersPerTable)
  return ({ seat_number }: SeatedEntry) =>
    isForAll(plan) || (seat_number !== null && emptied.includes(getTableNumber(seat_number, playersPerTable)))
}

/** Holds a plan until it is stored or dropped, or until the players no longer sit as it expects. */
export function useSeatingPlan(
  entries: SeatedEntry[],
  playersPerTable: number,
  store: (plan: SeatingPlan) => Promise<true | undefined>,
) {
  const [plan, setPlan] = useState<SeatingPlan | null>(null)
  const isOutdated =
    plan !== null && !plan.isStored && isOvertaken(plan.moves, entries, wouldMove(plan, playersPerTable))

  useEffect(() => {
    if (!isOutdated) return
    setPlan(null)
    toast.warning('План рассадки отменён', 'Рассадка изменилась. За столами уже новая')
  }, [isOutdated])

  async function apply(next: SeatingPlan) {
    setPlan(isForAll(next) ? null : { ...next, isStored: true, isOnItsWay: true })
    const isStored = await store(next)
    // Another one may be looked at by now.
    setPlan((plan) =>
      plan?.moves === next.moves ? (isStored ? { ...plan, isOnItsWay: false } : null) : plan,
    )
  }

  return {
    plan,
    /** Who sits already is asked to stand up only after a look at the plan. */
    propose(kind: PlanKind, title: Message, changes: SeatChange[]) {
      const next = { kind, title, moves: listMoves(entries, changes), seen: entries, isStored: false }
      if (next.moves.some(({ from, to }) => from && to && from !== to)) setPlan(next)
      else apply(next)
    },
    applyPlan: () => plan && apply(plan),
    dropPlan: () => setPlan(null),
  }
}
