/*
 * Shows the stored results of the chosen tournament, with a button to post them, or asks for a
 * choice when there is none. One query feeds the heading, the button and the table, so they change
 * together once it has loaded.
 */
import { ListOrdered } from 'lucide-react'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingState } from '@/ui/feedback/States.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, PARTICIPANTS } from '@/ui/text/format.ts'
import { entryFee } from '../../record/fields.ts'
import { formatRps, rublesToRps } from '../../record/money.ts'
import { usePointsPerRouble } from '../../record/points-rate.ts'
import type { Tournament } from '../../record/queries.ts'
import { countBounties } from '../bounties.ts'
import { PostResults } from '../PostResults.tsx'
import { useTournamentResults } from '../queries.ts'
import { ResultsTable } from '../ResultsTable.tsx'

/**
 * The check stands apart from StoredResults so that the hooks there run only with a tournament,
 * and never behind a condition.
 */
export function SelectedResults({ tournament }: { tournament: Tournament | undefined }) {
  if (!tournament)
    return (
      <EmptyState
        icon={ListOrdered}
        title="Выберите турнир"
        text="Выберите турнир для просмотра результатов"
      />
    )
  return <StoredResults tournament={tournament} />
}

/**
 * The data is an object and not a list, so emptiness has to be judged by its results.
 */
function StoredResults({ tournament }: { tournament: Tournament }) {
  const query = useTournamentResults(tournament)
  // An empty list stands in while loading, which keeps the count and the button away until there
  // is something to post.
  const results = query.data?.results ?? []
  const fee = rublesToRps(entryFee(tournament), usePointsPerRouble(tournament))
  return (
    <>
      <SectionHeading
        title={`Результаты: ${tournament.name}`}
        caption={[
          `Бай-ин: ${formatRps(fee)}`,
          // Until there are results they say nothing about how many play.
          ...(results.length ? [counted(results.length, PARTICIPANTS)] : []),
        ].join(' • ')}
      >
        {results.length > 0 && (
          <PostResults tournamentId={tournament.id} done="Результаты опубликованы в Telegram канал! 🎉" />
        )}
      </SectionHeading>
      <QueryState
        query={query}
        waiting={<WaitingState text="Загрузка результатов..." />}
        isEmpty={(data) => !data.results.length}
        empty={
          <EmptyState
            icon={ListOrdered}
            title="Нет результатов для отображения"
            text="Они появятся, когда турнир завершится"
          />
        }
      >
        {({ results, knockouts, targets }) => {
          // Rows with no change in rating are left out, though the caption counts them: of ten
          // players with three paid and no bounties, the table has three rows and the caption says
          // ten. With no bounties at all the table gets undefined instead of an empty map.
          const bounties = countBounties(tournament, knockouts, targets)
          return (
            <ResultsTable
              results={results.filter((result) => result.elo_change !== 0)}
              bounties={bounties.size ? bounties : undefined}
            />
          )
        }}
      </QueryState>
    </>
  )
}
