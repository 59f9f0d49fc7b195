import { Alert, SegmentedControl } from '@mantine/core'
import { useState } from 'react'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { DecimalInput } from '@/ui/inputs/DecimalInput.tsx'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { useLevelWriter } from '../actions.ts'
import { OutdatedNotice } from '../OutdatedNotice.tsx'
import type { BlindLevel } from '../queries.ts'
import classes from './LevelDialog.module.css'
import { describeLevel } from './level-texts.ts'
import { editedLevels, exactMinutes, faultsOf, type LevelValues, readLevels, sameLevels } from './levels.ts'
import {
  addRow,
  canAddBreak,
  editRow,
  proposeNextLevel,
  setBigBlind,
  turnIntoBreak,
} from './structure-editor.ts'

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
  const [known, setKnown] = useState(rows)
  const levels = editedLevels(known)
  // Gone when another director has removed it: then it is added again.
  const edited = levels.find(({ level }) => level === number)
  const { replaceLevels } = useLevelWriter(tournamentId)
  const [proposed] = useState<LevelValues>(edited ?? proposeNextLevel(levels))
  const form = useSubmitForm({
    stored: { ...proposed },
    validate: {
      small_blind: (_, row) => faultsOf(row).small_blind,
      big_blind: (_, row) => faultsOf(row).big_blind,
    },
    async submit(_, row) {
      const changed = edited ? editRow(levels, edited.level, row) : addRow(levels, row)
      setKnown(await replaceLevels(changed, known))
    },
    done: (_, { is_break }) =>
      edited ? 'Уровень обновлен' : is_break ? 'Перерыв добавлен' : 'Уровень добавлен',
    failed: edited ? 'Не удалось обновить уровень' : 'Не удалось сохранить структуру',
    onDone: onClose,
  })
  const { values: row, set } = form

  const isOutdated = !form.isStoring && !sameLevels(rows, known)
  const now = readLevels(rows).find(({ level }) => level === number)
  const hasNoPlace = row.is_break && !edited && !canAddBreak(levels)
  return (
    <SubmitForm
      form={form}
      action={edited ? 'Сохранить' : 'Добавить'}
      onCancel={onClose}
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
        onChange={(chosen) => set(turnIntoBreak(row, chosen === 'Перерыв'))}
      />
      {hasNoPlace && <Alert color="warning">Нельзя добавить перерыв без игровых уровней</Alert>}
      {!row.is_break && (
        <div className={classes.blinds}>
          <WholeNumberInput label="Малый блайнд" data-autofocus hideControls {...form.field('small_blind')} />
          <WholeNumberInput
            label="Большой блайнд"
            hideControls
            {...form.field('big_blind')}
            onChange={(typed) => set(setBigBlind(row, typed))}
          />
          <WholeNumberInput label="Анте" hideControls {...form.field('ante')} />
        </div>
      )}
      <DecimalInput
        label={`Длительность (${row.is_break ? 'перерыва' : 'уровня'})`}
        suffix=" мин"
        min={0}
        value={exactMinutes(row.duration)}
        onChange={(typed) => set({ duration: Math.round(typed * 60) })}
      />
    </SubmitForm>
  )
}
