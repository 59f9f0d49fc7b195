import { SimpleGrid, Stack } from '@mantine/core'
import { Figures } from '@/ui/Figures.tsx'
import { formatNumber } from '@/ui/format.ts'
import { AutomationSwitches } from './AutomationSwitches.tsx'
import { useAutomation } from './automation.ts'
import { ManualSteps } from './ManualSteps.tsx'
import { useRatingFigures, useUnratedTournaments } from './queries.ts'
import type { RatingManagementProps } from './RatingManagement.tsx'
import { RatingRules } from './RatingRules.tsx'
import { RatingSyncStatus } from './RatingSyncStatus.tsx'
import { RecentChanges } from './RecentChanges.tsx'
import { UnratedTournaments } from './UnratedTournaments.tsx'
import { useRatingSteps } from './use-rating-steps.ts'

/** From tournaments that have ended to ratings: what waits, what happens by itself, and what has changed. */
export function AutomationTab({ selectedTournament, clanId }: RatingManagementProps) {
  const [automation, setAutomation] = useAutomation(clanId)
  const steps = useRatingSteps(clanId, automation)
  const figures = useRatingFigures(clanId)
  const waiting = useUnratedTournaments(clanId)
  return (
    <>
      <RatingSyncStatus clanId={clanId} />
      <Figures
        items={[
          ['Всего игроков', formatNumber(figures.data?.players)],
          ['Ожидают расчёта', waiting.data?.length ?? 0],
          ['Пул-система RPS', 'Pool'],
        ]}
      />
      <UnratedTournaments clanId={clanId} steps={steps} />
      <SimpleGrid minColWidth="24rem" autoFlow="auto-fit" verticalSpacing="lg">
        <Stack gap="lg">
          <ManualSteps tournament={selectedTournament} steps={steps} />
          <AutomationSwitches isClub={Boolean(clanId)} automation={automation} onChange={setAutomation} />
          <RatingRules />
        </Stack>
        <RecentChanges clanId={clanId} />
      </SimpleGrid>
    </>
  )
}
