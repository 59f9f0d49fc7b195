/*
 * A form for one row that copes with others changing the same structure meanwhile. It remembers
 * the structure it was opened on and the key of the row meant, and compares that with what is
 * stored now. If they no longer agree, saving is blocked until the director loads the newer
 * structure. Saving goes through `change`, which also gets the structure that was seen here.
 */
import { Alert, SegmentedControl } from '@mantine/core'
import { useState } from 'react'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { DecimalInput } from '@/ui/inputs/DecimalInput.tsx'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { OutdatedNotice } from '../OutdatedNotice.tsx'
import classes from './LevelDialog.module.css'
import { describeLevel } from './level-texts.ts'
import { exactMinutes, faultsOf, type LevelValues, type StructureLevel } from './levels.ts'
import {
  addRow,
  canAddBreak,
  editRow,
  proposeNextLevel,
  setBigBlind,
  turnIntoBreak,
} from './structure-editor.ts'
import type { StoredLevels } from './use-stored-levels.ts'

interface LevelDialogProps {
  structure: StoredLevels
  /** The one to edit; without it another is added. */
  row: StructureLevel | undefined
  onClose: () => void
}

/** Adds or edits one row of a stored structure. */
export function LevelDialog({ structure, row: opened, onClose }: LevelDialogProps) {
  const { stored, latestOf, change } = structure
  /** The structure that was seen here, and the row in it that is meant. */
  const [known, setKnown] = useState({ levels: stored, key: opened?.key })
  // What others make of other rows is no matter.
  const seen = stored.some(({ key }) => key === known.key) ? stored : known.levels
  // When a level is added there is no key to look for, so `seen` stays the remembered structure.
  // When one is edited, `seen` follows the stored levels for as long as they still hold that row.
  const levels = latestOf(seen)
  // Gone when another director has removed it: then it is added again.
  const edited = known.key ? levels.find(({ key }) => key === known.key) : undefined
  // Worked out once, on opening: the row's own values or a proposal for the next level. Later
  // changes to the structure don't replace these starting values.
  const [proposed] = useState<LevelValues>(edited ?? proposeNextLevel(levels))
  const form = useSubmitForm({
    of: edited?.key,
    stored: { ...proposed },
    validate: {
      // Each check gets the whole row, as a blind may be judged by the other fields beside it.
      small_blind: (_, row) => faultsOf(row).small_blind,
      big_blind: (_, row) => faultsOf(row).big_blind,
    },
    // The edit is applied to the levels `change` hands over and finds its row by key, so it
    // doesn't depend on the row's position.
    submit: (_, row) =>
      change((levels) => (edited ? editRow(levels, edited.key, row) : addRow(levels, row)), seen),
    done: (_, { is_break }) =>
      edited ? 'Уровень обновлен' : is_break ? 'Перерыв добавлен' : 'Уровень добавлен',
    failed: edited ? 'Не удалось обновить уровень' : 'Не удалось сохранить структуру',
    onDone: onClose,
  })
  const { values: row, set } = form

  // Compares by identity, not by content. While this form is storing, a difference doesn't count,
  // as its own write may be the cause.
  const isOutdated = !form.isStoring && latestOf(stored) !== levels
  // Looked up by number, not by key. If level 4 was open and has been removed, the former level 5
  // may now be number 4, and loading moves the dialog to it. If no row has that number, the key
  // becomes undefined and saving adds a row.
  const now = opened && stored.find(({ level }) => level === opened.level)
  // Concerns adding only: an existing row may be turned into a break without this check.
  const hasNoPlace = row.is_break && !edited && !canAddBreak(levels)
  // Length is typed in minutes but kept in whole seconds: 12.5 becomes 750.
  return (
    <SubmitForm
      form={form}
      action={edited ? 'Сохранить' : 'Добавить'}
      onCancel={onClose}
      isBlocked={isOutdated || hasNoPlace}
    >
      {isOutdated && (
        <OutdatedNotice
          title="Структуру изменил другой директор"
          onLoad={() => setKnown({ levels: stored, key: now?.key })}
        >
          {!opened && 'Введённое здесь сохранится.'}
          {opened && (now ? `Теперь здесь ${describeLevel(now)}.` : `Уровня ${opened.level} больше нет.`)}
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
