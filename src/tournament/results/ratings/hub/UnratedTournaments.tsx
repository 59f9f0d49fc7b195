import { Badge, Button } from '@mantine/core'
import { Card } from '@/ui/Card.tsx'
import { counted, formatDateTime, PLAYERS } from '@/ui/format.ts'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import { useUnratedTournaments } from './queries.ts'
import type { RatingSteps } from './use-rating-steps.ts'

/** Shown only while something waits. */
export function UnratedTournaments({ clubId, steps }: { clubId?: string; steps: RatingSteps }) {
  const { data: tournaments = [] } = useUnratedTournaments(clubId)
  if (!tournaments.length) return null
  return (
    <Card title={`Ожидают обработки (${tournaments.length})`} tone="warning">
      <RowList rows={tournaments}>
        {(tournament) => (
          <Row
            key={tournament.id}
            title={tournament.name}
            caption={`${formatDateTime(tournament.finished_at)} • ${counted(tournament.entries ?? 0, PLAYERS)}`}
            hasLongActions
            figure={<Badge variant="light">Завершён</Badge>}
            actions={
              <Button
                variant="default"
                disabled={steps.isCalculating}
                onClick={() => steps.calculatePoolRps(tournament)}
              >
                Обработать
              </Button>
            }
          />
        )}
      </RowList>
    </Card>
  )
}
