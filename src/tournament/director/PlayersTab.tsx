import { Button } from '@mantine/core'
import { Trophy } from 'lucide-react'
import { QueryState } from '@/ui/QueryState.tsx'
import { EmptyState } from '@/ui/States.tsx'
import { useRegistrations } from '../seating/queries.ts'
import { TournamentPlayerMgmt } from '../seating/TournamentPlayerMgmt.tsx'
import { usePlayerList } from './queries.ts'
import type { DirectorPanel } from './tabs.ts'

export default function PlayersTab({ selectedTournament: tournament, openTab }: DirectorPanel) {
  const registrations = useRegistrations(tournament?.id)
  const players = usePlayerList()
  if (!tournament)
    return (
      <EmptyState icon={Trophy} title="Турнир не выбран" text="Выберите турнир, чтобы управлять игроками">
        <Button onClick={() => openTab.open('tournaments')}>К списку турниров</Button>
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
          part={openTab.details.part}
          onPartChange={(part) => openTab.setDetails({ part })}
          onRegistrationUpdate={players.refetch}
        />
      )}
    </QueryState>
  )
}
