/*
 * Gathers the settings of the selected tournament on one screen: blind levels, prizes and manual
 * rating corrections. Without a selection it offers a button to the tournaments tab instead. The
 * blind and prize panels get just the id, while the ratings panel gets the whole tournament.
 */
import { Button } from '@mantine/core'
import { Layers } from 'lucide-react'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { isFinished } from '../record/statuses.ts'
import { RatingsManagement } from '../results/ratings/RatingsManagement.tsx'
import { BlindStructureEditor } from '../structures/levels/BlindStructureEditor.tsx'
import { PrizeStructure } from '../structures/prizes/PrizeStructure.tsx'
import classes from './ControlTab.module.css'
import type { DirectorPanel } from './tabs.ts'

/** What the selected tournament is played by and for. */
export default function ControlTab({ selectedTournament, openTab }: DirectorPanel) {
  if (!selectedTournament) {
    return (
      <EmptyState icon={Layers} title="Турнир не выбран" text="Выберите турнир для настройки управления">
        <Button onClick={() => openTab.open('tournaments')}>Выбрать турнир</Button>
      </EmptyState>
    )
  }
  // The id is also the key of the wrapper below, so choosing another tournament remounts the three
  // panels and no half-made edit passes from one to the other.
  const { id, status } = selectedTournament
  return (
    <div className={classes.panels} key={id}>
      <article>
        <BlindStructureEditor tournamentId={id} isOver={isFinished(status)} />
      </article>
      <article>
        <PrizeStructure tournamentId={id} />
      </article>
      <article className={classes.ratings}>
        <SectionHeading title="Рейтинги и результаты" caption="Исправления вручную по всем клубам" />
        <RatingsManagement selectedTournament={selectedTournament} />
      </article>
    </div>
  )
}
