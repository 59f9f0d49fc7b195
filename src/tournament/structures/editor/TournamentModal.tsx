import { Modal } from '@mantine/core'
import { useState } from 'react'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { TOURNAMENT_GENERATOR } from '../generator/generator-panel.ts'
import type { StructureLevel } from '../levels/levels.ts'
import { FIRST_CHOICE, ownStructure } from './structure-choice.ts'
import { TournamentEditor } from './TournamentEditor.tsx'
import type { EditedTournament } from './tournament-form.ts'

interface TournamentModalProps {
  open: boolean
  onOpenChange: (open: boolean) => void
  /** Null for a new tournament; a copy without an id is stored as a new one. */
  tournament: EditedTournament | null
  /** The structure of the tournament that a copy was made of. */
  levels?: StructureLevel[]
  /** After every save. */
  onTournamentUpdate: () => void
  /** The club that the tournament is for, if any. */
  clubId?: string
}

/** Creates a live tournament or edits its settings. */
export function TournamentModal({
  open,
  onOpenChange,
  tournament,
  levels,
  onTournamentUpdate,
  clubId,
}: TournamentModalProps) {
  // The next tournament of an evening usually gets the structure of the last one.
  const [lastStructure, setLastStructure] = useState(FIRST_CHOICE)
  const [parameters, setParameters] = useState(TOURNAMENT_GENERATOR.parameters)
  const close = () => onOpenChange(false)
  return (
    <Modal.Stack>
      <EditorDialog
        opened={open}
        onClose={close}
        size="56rem"
        title={tournament ? (tournament.id ? 'Редактировать турнир' : 'Копия турнира') : 'Создание турнира'}
        text="Настройте параметры покерного турнира"
      >
        <TournamentEditor
          tournament={tournament}
          clubId={clubId}
          firstStructure={levels?.length ? ownStructure(levels) : lastStructure}
          parameters={parameters}
          onParametersChange={setParameters}
          onCancel={close}
          onSaved={(structure) => {
            if (!tournament?.id) setLastStructure(structure)
            onTournamentUpdate()
            close()
          }}
        />
      </EditorDialog>
    </Modal.Stack>
  )
}
