import { Button, Tabs } from '@mantine/core'
import { Archive, Plus, Trophy } from 'lucide-react'
import { useState } from 'react'
import { EmptyState } from '@/ui/States.tsx'
import { TemplatesTab } from '../structures/TemplatesTab.tsx'
import { ArchivedCard } from './ArchivedCard.tsx'
import type { Tournament } from './queries.ts'
import { TournamentCard } from './TournamentCard.tsx'
import classes from './TournamentsTab.module.css'

interface TournamentsTabProps {
  tournaments: Tournament[]
  selectedId: string | undefined
  onSelect: (tournament: Tournament) => void
  /** Without a tournament: a new one. */
  onEdit: (tournament?: Tournament) => void
  /** The tournament left the list of those that can be played. */
  onGone: (id: string) => void
  onStarted: (id: string) => void
}

export function TournamentsTab(props: TournamentsTabProps) {
  const { tournaments, selectedId, onSelect, onEdit, onGone, onStarted } = props
  const active = tournaments.filter((tournament) => !tournament.is_archived)
  const archived = tournaments.filter((tournament) => tournament.is_archived)
  const [list, setList] = useState<string | null>('active')
  const create = () => {
    setList('active')
    onEdit()
  }
  const newTournament = (
    <Button leftSection={<Plus size={18} />} onClick={create}>
      Новый турнир
    </Button>
  )
  return (
    <>
      <header className={classes.heading}>
        <div>
          <h1>Турниры</h1>
          <p>Управление турнирами клуба</p>
        </div>
        {newTournament}
      </header>
      <Tabs value={list} onChange={setList}>
        <Tabs.List mb="lg">
          <Tabs.Tab value="active">Активные ({active.length})</Tabs.Tab>
          <Tabs.Tab value="archive">Архив ({archived.length})</Tabs.Tab>
          <Tabs.Tab value="templates">Шаблоны</Tabs.Tab>
        </Tabs.List>
        <Tabs.Panel value="active">
          {active.length ? (
            <div className={classes.cards}>
              {active.map((tournament) => (
                <TournamentCard
                  key={tournament.id}
                  tournament={tournament}
                  isSelected={tournament.id === selectedId}
                  onSelect={() => onSelect(tournament)}
                  onEdit={() => onEdit(tournament)}
                  onGone={() => onGone(tournament.id)}
                  onStarted={() => onStarted(tournament.id)}
                />
              ))}
            </div>
          ) : (
            <EmptyState
              icon={Trophy}
              title="Нет активных турниров"
              text="Создайте первый турнир для начала работы"
            >
              {newTournament}
            </EmptyState>
          )}
        </Tabs.Panel>
        <Tabs.Panel value="archive">
          {archived.length ? (
            <div className={classes.cards}>
              {archived.map((tournament) => (
                <ArchivedCard key={tournament.id} tournament={tournament} />
              ))}
            </div>
          ) : (
            <EmptyState icon={Archive} title="Архив пуст" text="Завершённые турниры появятся здесь" />
          )}
        </Tabs.Panel>
        <Tabs.Panel value="templates">
          <TemplatesTab />
        </Tabs.Panel>
      </Tabs>
    </>
  )
}
