import { Button } from '@mantine/core'
import { Layers } from 'lucide-react'
import { EmptyState } from '@/ui/States.tsx'
import { BlindStructureEditor } from '../structures/BlindStructureEditor.tsx'
import { PrizeStructure } from '../structures/PrizeStructure.tsx'
import classes from './ControlTab.module.css'

interface ControlTabProps {
  tournamentId: string | undefined
  onChooseTournament: () => void
}

/** What the selected tournament is played by and for. */
export function ControlTab({ tournamentId, onChooseTournament }: ControlTabProps) {
  if (!tournamentId) {
    return (
      <EmptyState icon={Layers} title="Турнир не выбран" text="Выберите турнир для настройки управления">
        <Button onClick={onChooseTournament}>Выбрать турнир</Button>
      </EmptyState>
    )
  }
  return (
    <div className={classes.panels}>
      <BlindStructureEditor tournamentId={tournamentId} />
      <PrizeStructure tournamentId={tournamentId} />
    </div>
  )
}
