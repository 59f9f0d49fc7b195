/*
 * Offers to count ratings anew, for one tournament or for a whole club. `useRecountable` supplies
 * the tournament named in the caption, and both buttons depend on it: without one the first is
 * disabled and the second isn't rendered. The work itself is done by the hooks in
 * `recalculation.ts`.
 */
import { Button, Progress } from '@mantine/core'
import { RefreshCw } from 'lucide-react'
import { Card } from '@/ui/surfaces/Card.tsx'
import { useRecountable } from './queries.ts'
import { RecalculateRatingsButton } from './RecalculateRatingsButton.tsx'
import { useClubRecalculation } from './recalculation.ts'

/** Counts results anew by today's rules: those of one tournament or, in a club, of all its tournaments. */
export function RecalculateRatings({ clubId }: { clubId?: string }) {
  const { data: latest } = useRecountable(clubId)
  return (
    <Card
      title="Пересчет рейтингов турнира"
      caption={latest ? `Будет пересчитан «${latest.name}»` : 'Завершённых турниров пока нет'}
    >
      <RecalculateRatingsButton clubId={clubId} disabled={!latest} />
      {clubId && latest && <RecalculateClub clubId={clubId} />}
    </Card>
  )
}

/**
 * Kept apart so that `useClubRecalculation` runs only where there is a club id. `share` is a
 * fraction, which the bar needs as a percentage: 0.25 becomes 25.
 */
function RecalculateClub({ clubId }: { clubId: string }) {
  const { recalculate, isRunning, share } = useClubRecalculation(clubId)
  return (
    <>
      <Button
        variant="default"
        leftSection={<RefreshCw size={18} />}
        disabled={isRunning}
        onClick={recalculate}
      >
        {isRunning ? 'Пересчитываем...' : 'Пересчитать все турниры клуба'}
      </Button>
      {isRunning && <Progress value={100 * share} aria-label="Пересчитано" />}
    </>
  )
}
