/*
 * Edits one level or break, or adds one, and writes the whole list of levels back. Three things
 * are kept apart: the row being typed, the stored rows the edit is based on, and the rows as they
 * are stored now. When the last two differ, saving is blocked and a notice offers to take the
 * current rows as the new base, which leaves the typed row alone.
 */
import { Alert, SegmentedControl } from '@mantine/core'
import { useState } from 'react'
import { useWrite } from '@/core/writing/use-write.ts'
import { DialogForm } from '@/ui/DialogForm.tsx'
import { WholeNumberInput } from '@/ui/WholeNumberInput.tsx'
import { useLevelWriter } from './actions.ts'
import classes from './LevelDialog.module.css'
import { type LevelValues, readLevels, sameLevels, wholeMinutes } from './levels.ts'
import { OutdatedNotice } from './OutdatedNotice.tsx'
import type { BlindLevel } from './queries.ts'
import {
  addRow,
  canAddBreak,
  editRow,
  proposeNextLevel,
  setBigBlind,
  turnIntoBreak,
} from './structure-editor.ts'
import { describeLevel } from './templates.ts'

interface LevelDialogProps {
  tournamentId: string
  /** The stored rows, as they are now. */
  rows: BlindLevel[]
  /** Number of the row to edit; without one a row is added. */
  number: number | undefined
  onClose: () => void
}

/** Adds or edits one row of a stored structure. */
export function LevelDialog({ tournamentId, rows, number, onClose }: LevelDialogProps) {
  // The base of the edit. It does not follow the "rows" prop by itself; it moves when the director
  // loads the other version or when a write succeeds.
  const [known, setKnown] = useState(rows)
  const levels = readLevels(known)
  // Gone when another director has removed it: then it is added again.
  const edited = levels.find(({ level }) => level === number)
  // The initial value counts on the first render only, so loading another version later changes
  // "levels" and "edited" but not what was typed. Durations are kept in seconds: 20 typed minutes
  // become 1200.
  const [row, setRow] = useState<LevelValues>(edited ?? proposeNextLevel(levels))
  const { replaceLevels } = useLevelWriter(tournamentId)

  const kind = row.is_break ? 'перерыв' : 'уровень'
  const [save, isSaving] = useWrite(
    async () => {
      // Both branches give the complete list, as replaceLevels swaps the whole structure and is
      // also given the rows that the change was based on.
      const changed = edited ? editRow(levels, edited.level, row) : addRow(levels, row)
      setKnown(await replaceLevels(changed, known))
      onClose()
    },
    edited
      ? { done: 'Уровень обновлен', failed: 'Не удалось обновить уровень' }
      : {
          done: row.is_break ? 'Перерыв добавлен' : 'Уровень добавлен',
          failed: `Не удалось добавить ${kind}`,
        },
  )

  // While saving, the refreshed rows may already contain this very change, so the comparison
  // waits; otherwise the dialog could call its own write somebody else's.
  const isOutdated = !isSaving && !sameLevels(rows, known)
  // Taken from the current rows and not from the base, so the notice can say what stands under
  // this number now, or that it is gone.
  const now = readLevels(rows).find(({ level }) => level === number)
  // Concerns adding alone: an existing row that is turned into a break is not held back by this
  // check.
  const hasNoPlace = row.is_break && !edited && !canAddBreak(levels)
  return (
    <DialogForm
      action={edited ? 'Сохранить' : 'Добавить'}
      onSubmit={save}
      onCancel={onClose}
      isBusy={isSaving}
      isBlocked={isOutdated || hasNoPlace}
    >
      {isOutdated && (
        <OutdatedNotice title="Структуру изменил другой директор" onLoad={() => setKnown(rows)}>
          {number === undefined && 'Введённое здесь сохранится.'}
          {number !== undefined &&
            (now ? `Теперь здесь ${describeLevel(now)}.` : `Уровня ${number} больше нет.`)}
        </OutdatedNotice>
      )}
      <SegmentedControl
        aria-label="Что это"
        size="md"
        data={['Игровой уровень', 'Перерыв']}
        value={row.is_break ? 'Перерыв' : 'Игровой уровень'}
        onChange={(chosen) => setRow(turnIntoBreak(row, chosen === 'Перерыв'))}
      />
      {hasNoPlace && <Alert color="warning">Нельзя добавить перерыв без игровых уровней</Alert>}
      {!row.is_break && (
        <div className={classes.blinds}>
          <WholeNumberInput
            label="Малый блайнд"
            data-autofocus
            hideControls
            value={row.small_blind}
            onChange={(typed) => setRow({ ...row, small_blind: typed })}
          />
          <WholeNumberInput
            label="Большой блайнд"
            hideControls
            value={row.big_blind}
            onChange={(typed) => setRow(setBigBlind(row, typed))}
          />
          <WholeNumberInput
            label="Анте"
            hideControls
            value={row.ante}
            onChange={(typed) => setRow({ ...row, ante: typed })}
          />
        </div>
      )}
      <WholeNumberInput
        label={`Длительность (${row.is_break ? 'перерыва' : 'уровня'})`}
        suffix=" мин"
        min={0}
        value={wholeMinutes(row.duration)}
        onChange={(typed) => setRow({ ...row, duration: typed * 60 })}
      />
    </DialogForm>
  )
}
