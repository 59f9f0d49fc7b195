/*
 * Lists the finished tournaments that have no results yet, each with a button that starts the
 * calculation for that one. The steps come from the parent, so the follow-up work obeys the same
 * automation settings as the manual buttons. Since the buttons all carry the same text, each is
 * tied to its row's title by an id.
 */
import { Badge, Button } from '@mantine/core'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, formatDateTime, PLAYERS } from '@/ui/text/format.ts'
import { useUnratedTournaments } from './queries.ts'
import type { RatingSteps } from './use-rating-steps.ts'

/** Shown only while something waits. */
export function UnratedTournaments({ clubId, steps }: { clubId?: string; steps: RatingSteps }) {
  // The empty default makes loading and failure look like nothing waiting, so the card stays away
  // until there are rows.
  const { data: tournaments = [] } = useUnratedTournaments(clubId)
  if (!tournaments.length) return null
  return (
    <Card title={`Ожидают обработки (${tournaments.length})`} tone="warning">
      <RowList rows={tournaments}>
        {(tournament) => (
          <Row
            key={tournament.id}
            titleId={`unrated-${tournament.id}`}
            title={tournament.name}
            caption={`${formatDateTime(tournament.finished_at)} • ${counted(tournament.entries ?? 0, PLAYERS)}`}
            hasLongActions
            figure={<Badge>Завершён</Badge>}
            actions={
              <Button
                variant="default"
                aria-describedby={`unrated-${tournament.id}`}
                disabled={steps.isCalculatingFor(tournament)}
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
