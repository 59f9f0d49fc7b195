/*
 * Lists finished tournaments with their buy-in in points, number of entries and finishing date.
 * The club's id goes straight to the query, whose state decides between the waiting text, the
 * empty notice and the rows.
 */
import { Badge } from '@mantine/core'
import { Trophy } from 'lucide-react'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingState } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatDate } from '@/ui/text/format.ts'
import { entryFee } from '../../record/fields.ts'
import { formatRps, rublesToRps } from '../../record/money.ts'
import { usePointsPerRouble } from '../../record/points-rate.ts'
import { useFinishedTournaments } from '../queries.ts'

/**
 * Each buy-in is converted at the rate stored with its tournament; the general rate steps in only
 * when that is null or undefined, so a stored 0 is kept. A missing entry count shows as 0, and a
 * missing date as a text.
 */
export function FinishedResults({ clubId }: { clubId: string | null | undefined }) {
  // Read here and not in the row callback, since a hook has to run in the same order on each
  // render.
  const pointsPerRouble = usePointsPerRouble()
  return (
    <>
      <SectionHeading title="Завершённые турниры" />
      <QueryState
        query={useFinishedTournaments(clubId)}
        waiting={<WaitingState text="Загрузка турниров..." />}
        empty={<EmptyState icon={Trophy} title="Нет завершённых турниров" />}
      >
        {(tournaments) => (
          <RowList rows={tournaments}>
            {(tournament) => (
              <Row
                key={tournament.id}
                title={tournament.name}
                caption={
                  <>
                    <span>
                      Бай-ин:{' '}
                      {formatRps(
                        rublesToRps(entryFee(tournament), tournament.points_per_rouble ?? pointsPerRouble),
                      )}
                    </span>
                    <span>Участников: {tournament.entries[0]?.count ?? 0}</span>
                    <span>{tournament.finished_at ? formatDate(tournament.finished_at) : 'Не указано'}</span>
                  </>
                }
                figure={<Badge>Завершён</Badge>}
              />
            )}
          </RowList>
        )}
      </QueryState>
    </>
  )
}
