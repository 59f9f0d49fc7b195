/*
 * Loads the entries of the selected tournament and hands them to the player management panel, or
 * asks for a tournament when none is selected.
 */
import { Button } from '@mantine/core'
import { Trophy } from 'lucide-react'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { withEntryChips } from '../record/fields.ts'
import { TournamentPlayerMgmt } from '../seating/panels/TournamentPlayerMgmt.tsx'
import { useEntries } from '../seating/queries.ts'
import type { DirectorPanel } from './tabs.ts'

export default function PlayersTab({ selectedTournament: tournament, openTab }: DirectorPanel) {
  // Stands above the early return because hooks must run in the same order on every render; the id
  // is undefined while nothing is selected.
  const query = useEntries(tournament?.id)
  if (!tournament)
    return (
      <EmptyState icon={Trophy} title="Турнир не выбран" text="Выберите турнир, чтобы управлять игроками">
        <Button onClick={() => openTab.open('tournaments')}>К списку турниров</Button>
      </EmptyState>
    )
  // The open part is read from and written to the tab's details, so the remount that a new key
  // brings does not lose it.
  return (
    <QueryState query={query} failed="Не удалось загрузить участников">
      {(entries) => (
        <TournamentPlayerMgmt
          key={tournament.id}
          tournament={withEntryChips(tournament)}
          entries={entries}
          part={openTab.details.part}
          onPartChange={(part) => openTab.setDetails({ part })}
        />
      )}
    </QueryState>
  )
}
