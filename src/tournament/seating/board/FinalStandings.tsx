import { Trophy } from 'lucide-react'
import { counted, PLAYERS } from '@/ui/format.ts'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { EmptyState } from '@/ui/States.tsx'
import { EntryList } from '../EntryList.tsx'
import { getPlace } from '../places.ts'
import type { EntryPanel } from '../use-entry-panel.tsx'
import classes from './Board.module.css'

/** What stands where the tables were once a tournament is over: who has won, and everybody's place. */
export function FinalStandings({ panel }: { panel: EntryPanel }) {
  const { eliminated } = panel.lists
  const winner = eliminated.find((entry) => getPlace(entry) === 1)
  return (
    <section className={classes.board} aria-label="Итоги турнира">
      <SectionHeading
        level={3}
        title="Итоги турнира"
        caption={eliminated.length > 0 && counted(eliminated.length, PLAYERS)}
      />
      {winner && <EmptyState icon={Trophy} title={winner.player?.name ?? 'Без имени'} text="Победитель" />}
      <EntryList
        panel={panel}
        entries={eliminated}
        rowActions={panel.rowActions.eliminated}
        empty={<EmptyState icon={Trophy} title="Турнир завершён" text="Мест нет: никто не играл" />}
      />
      {panel.dialog}
    </section>
  )
}
