/*
 * Gathers the automation switches, the manual buttons, the waiting tournaments and the recent
 * changes of one club, or of all when no clubId is given. The settings are read here once and go
 * both to the switches, which change them, and to useRatingSteps, which obeys them.
 */
import { SimpleGrid, Stack } from '@mantine/core'
import { Figures } from '@/ui/figures/Figures.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import type { Tournament } from '../../../record/queries.ts'
import { AutomationSwitches } from './AutomationSwitches.tsx'
import { useAutomation } from './automation.ts'
import { ManualSteps } from './ManualSteps.tsx'
import { useRatingFigures, useUnratedTournaments } from './queries.ts'
import { RatingRules } from './RatingRules.tsx'
import { RatingSyncStatus } from './RatingSyncStatus.tsx'
import { RecentChanges } from './RecentChanges.tsx'
import { UnratedTournaments } from './UnratedTournaments.tsx'
import { useRatingSteps } from './use-rating-steps.ts'

export interface RatingsScope {
  /**
   * May be undefined while nothing is chosen; the manual card then blocks the actions that need a
   * tournament.
   */
  selectedTournament: Tournament | undefined
  /** The club whose ratings these are; without one those over all clubs. */
  clubId?: string
}

/** From tournaments that have ended to ratings: what waits, what happens by itself, and what has changed. */
export function AutomationTab({ selectedTournament, clubId }: RatingsScope) {
  const [automation, setAutomation] = useAutomation(clubId)
  // One set of steps serves the manual buttons and the waiting list, so a calculation begun in
  // either blocks the matching button in the other. A second call here would give each its own
  // busy flags.
  const steps = useRatingSteps(clubId, automation)
  const figures = useRatingFigures(clubId)
  const waiting = useUnratedTournaments(clubId)
  return (
    <>
      <RatingSyncStatus clubId={clubId} />
      <Figures
        items={[
          ['Всего игроков', formatNumber(figures.data?.players)],
          ['Ожидают расчёта', waiting.data?.length ?? 0],
          ['Пул-система RPS', 'Pool'],
        ]}
      />
      <SimpleGrid minColWidth="24rem" autoFlow="auto-fit" verticalSpacing="lg">
        <Stack gap="lg">
          <AutomationSwitches isClub={Boolean(clubId)} automation={automation} onChange={setAutomation} />
          <ManualSteps tournament={selectedTournament} steps={steps} />
          <UnratedTournaments clubId={clubId} steps={steps} />
          <RatingRules />
        </Stack>
        <RecentChanges clubId={clubId} />
      </SimpleGrid>
    </>
  )
}
