/*
 * Fetches the stored results, merges them with the tournament and its live entries into one
 * description, and shares that object among all the tabs. Because each tab reads the same results,
 * their figures cannot drift apart.
 */
import { useMemo } from 'react'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { usePointsPerRouble } from '../../record/points-rate.ts'
import type { Tournament } from '../../record/queries.ts'
import type { Entry } from '../../seating/queries.ts'
import { describeClubResults } from '../club-results.ts'
import { type TournamentResults, useTournamentResults } from '../queries.ts'
import { ClubFigures } from './ClubFigures.tsx'
import { ClubLeaderboard } from './ClubLeaderboard.tsx'
import { FinalPlaces } from './FinalPlaces.tsx'
import { Hunters } from './Hunters.tsx'
import { PrizePool } from './PrizePool.tsx'

interface ClubTournamentResultsProps {
  tournament: Tournament
  entries: Entry[]
}

/** What a club's tournament has come to so far, and what is stored once it has ended. */
export function ClubTournamentResults(props: ClubTournamentResultsProps) {
  return (
    <QueryState query={useTournamentResults(props.tournament)} failed="Не удалось загрузить результаты">
      {(stored) => <ResultsInParts {...props} stored={stored} />}
    </QueryState>
  )
}

/**
 * Split from the component above because the description can only be built once the query has
 * delivered stored.
 */
function ResultsInParts({
  tournament,
  entries,
  stored,
}: ClubTournamentResultsProps & { stored: TournamentResults }) {
  const pointsPerRouble = usePointsPerRouble(tournament)
  // The description is rebuilt only when one of its four inputs changes identity, so a caller that
  // passes a fresh entries array each time defeats the memo. pointsPerRouble comes after the
  // spread and would win over a field of that name in stored.
  const results = useMemo(
    () => describeClubResults(tournament, entries, { ...stored, pointsPerRouble }),
    [tournament, entries, stored, pointsPerRouble],
  )
  const { hasKnockouts, hasHunt } = results
  // With both flags the label reads 🥊🎯 Баунти, with knockouts alone 🥊 Баунти. With neither, the
  // tab is left out and the label goes unused.
  const bounties = `${hasKnockouts ? '🥊' : ''}${hasHunt ? '🎯' : ''} Баунти`
  return (
    <PanelTabs
      label="Результаты"
      tabs={[
        {
          id: 'places',
          label: 'Результаты',
          content: <FinalPlaces tournament={tournament} results={results} />,
        },
        { id: 'prizes', label: 'Выплаты', content: <PrizePool results={results} /> },
        { id: 'leaderboard', label: 'Лидерборд', content: <ClubLeaderboard results={results} /> },
        ...(hasKnockouts || hasHunt
          ? [{ id: 'bounties', label: bounties, content: <Hunters results={results} /> }]
          : []),
        { id: 'figures', label: 'Статистика', content: <ClubFigures results={results} /> },
      ]}
    />
  )
}
