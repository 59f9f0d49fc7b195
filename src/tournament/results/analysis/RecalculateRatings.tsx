import { Button, Progress } from '@mantine/core'
import { Calculator, RefreshCw } from 'lucide-react'
import { Card } from '@/ui/Card.tsx'
import { useLatestFinished } from './queries.ts'
import { useClubRecalculation, useLatestRecalculation } from './recalculation.ts'

/** Counts results anew by today's rules: the last tournament's or, in a club, those of all its tournaments. */
export function RecalculateRatings({ clubId }: { clubId?: string }) {
  const { data: latest } = useLatestFinished(clubId)
  return (
    <Card
      title="Пересчёт рейтингов"
      caption={latest ? `Последний завершённый турнир: ${latest.name}` : 'Завершённых турниров пока нет'}
    >
      <RecalculateLatest clubId={clubId} isPossible={Boolean(latest)} />
      {clubId && latest && <RecalculateClub clubId={clubId} />}
    </Card>
  )
}

function RecalculateLatest({ clubId, isPossible }: { clubId?: string; isPossible: boolean }) {
  const [recalculate, isRunning] = useLatestRecalculation(clubId)
  return (
    <Button
      leftSection={<Calculator size={18} />}
      loading={isRunning}
      disabled={!isPossible}
      onClick={recalculate}
    >
      Пересчитать рейтинги
    </Button>
  )
}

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
