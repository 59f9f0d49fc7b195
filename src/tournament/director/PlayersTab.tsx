import { Button } from '@mantine/core'
import { Trophy } from 'lucide-react'
import { QueryState } from '@/ui/QueryState.tsx'
import { EmptyState } from '@/ui/States.tsx'
import { useRegistrations } from '../seating/queries.ts'
import { TournamentPlayerMgmt } from '../seating/TournamentPlayerMgmt.tsx'
import { type Tournament, usePlayerList } from './queries.ts'

interface PlayersTabProps {
  tournament: Tournament | undefined
  /** The part to show first. */
  opensAt?: string
  onChooseTournament: () => void
}

export function PlayersTab({ tournament, opensAt, onChooseTournament }: PlayersTabProps) {
  const registrations = useRegistrations(tournament?.id)
  const players = usePlayerList()
  if (!tournament)
    return (
      <EmptyState icon={Trophy} title="Турнир не выбран" text="Выберите турнир, чтобы управлять игроками">
        <Button onClick={onChooseTournament}>К списку турниров</Button>
      </EmptyState>
    )
  return (
    <QueryState query={registrations} failed="Не удалось загрузить участников">
      {(entries) => (
        <TournamentPlayerMgmt
          key={tournament.id}
          tournament={tournament}
          players={players.data ?? []}
          registrations={entries}
          opensAt={opensAt}
          onRegistrationUpdate={players.refetch}
        />
      )}
    </QueryState>
  )
}
