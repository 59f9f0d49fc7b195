/*
 * Joins the live entrants and the hand-for-hand state of a tournament and hands them to the bubble
 * panel as plain values.
 */
import type { OnlineTournament } from '../../../tournaments/queries.ts'
import { findBubble } from '../live-data.ts'
import type { useHandForHand } from '../use-hand-for-hand.ts'
import { useTournamentLiveData } from '../use-tournament-live-data.ts'
import { BubbleZonePanel } from './BubbleZonePanel.tsx'

interface BubbleTabProps {
  tournament: OnlineTournament
  /**
   * Passed in by the parent, which uses the same result for its own switch.
   */
  handForHand: ReturnType<typeof useHandForHand>
}

export function BubbleTab({ tournament, handForHand }: BubbleTabProps) {
  const { entrants } = useTournamentLiveData(tournament)
  // When mayToggle is false the callback is left out, and the panel then shows no button.
  const { isActive, mayToggle, toggleHandForHand, tables, loading } = handForHand
  return (
    <BubbleZonePanel
      {...findBubble(tournament, entrants.length)}
      playersRemaining={entrants.length}
      tablesInTournament={tables}
      handForHandActive={isActive}
      onToggleHandForHand={mayToggle ? toggleHandForHand : undefined}
      isToggling={loading}
    />
  )
}
