/*
 * Draws one editable row of a structure and turns each input or button into a change of the whole
 * list. The row keeps no state: it passes `onChange` a function from old levels to new ones, and
 * the result returns as new props. Because of this, and of `memo`, rows whose props stay the same
 * are not drawn again.
 */
import { ArrowDown, ArrowUp, ListPlus, type LucideIcon, Trash2 } from 'lucide-react'
import { memo } from 'react'
import { DecimalInput } from '@/ui/inputs/DecimalInput.tsx'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { RowActions } from '@/ui/lists/RowActions.tsx'
import classes from './LevelList.module.css'
import {
  type ChangeLevels,
  exactMinutes,
  faultsOf,
  insertLevelAfter,
  type LevelField,
  moveLevel,
  removeLevel,
  type StructureLevel,
  updateLevelField,
} from './levels.ts'

interface LevelListRowProps {
  row: StructureLevel
  index: number
  isLast: boolean
  stage: 'now' | 'over' | undefined
  onChange: ChangeLevels
}

/**
 * `change` has the shape of the helpers in `levels.ts`, so `removeLevel` and `insertLevelAfter`
 * fit as they are, while `moveLevel` needs its direction filled in.
 */
interface RowAction {
  label: string
  icon: LucideIcon
  change: (levels: StructureLevel[], index: number) => StructureLevel[]
  /**
   * Without it the action is possible in any place.
   */
  isImpossible?: (place: { index: number; isLast: boolean }) => boolean
}

const ACTIONS: RowAction[] = [
  {
    label: 'Выше',
    icon: ArrowUp,
    change: (levels, index) => moveLevel(levels, index, 'up'),
    isImpossible: ({ index }) => index === 0,
  },
  {
    label: 'Ниже',
    icon: ArrowDown,
    change: (levels, index) => moveLevel(levels, index, 'down'),
    isImpossible: ({ isLast }) => isLast,
  },
  { label: 'Вставить уровень после', icon: ListPlus, change: insertLevelAfter },
  {
    label: 'Удалить',
    icon: Trash2,
    change: removeLevel,
    // Both hold only for a list of one row, so the last remaining row can't be deleted, though the
    // first of several can.
    isImpossible: ({ index, isLast }) => index === 0 && isLast,
  },
]

const BLINDS: [field: 'small_blind' | 'big_blind' | 'ante', label: string][] = [
  ['small_blind', 'SB'],
  ['big_blind', 'BB'],
  ['ante', 'Анте'],
]

/**
 * `memo` compares props by identity: a new `onChange` on each render, or copies of unchanged rows,
 * would redraw the whole list at every keystroke.
 */
export const LevelListRow = memo(function LevelListRow(props: LevelListRowProps) {
  const { row, index, isLast, stage, onChange } = props
  // Judged from this row alone, so a change in another row can't leave the marks here outdated.
  const faults = faultsOf(row)
  // Called as a function, not used as a component: a component defined in here would be a new type
  // on each render, and its input would lose focus while typing. The field `minutes` is shown from
  // `duration`, which is in seconds.
  const input = (
    field: LevelField,
    label: string,
    value: number,
    fault: string | null,
    Input = WholeNumberInput,
  ) => (
    <Input
      aria-label={`${label}, уровень ${row.level}`}
      classNames={{ input: classes.input }}
      hideControls
      value={value}
      title={fault ?? undefined}
      error={Boolean(fault)}
      onChange={(typed) => onChange((levels) => updateLevelField(levels, index, field, typed))}
    />
  )
  return (
    <tr data-break={row.is_break || undefined} data-stage={stage} aria-current={stage === 'now' || undefined}>
      <td className={classes.number}>{row.level}</td>
      {row.is_break ? (
        <td colSpan={3}>Перерыв</td>
      ) : (
        BLINDS.map(([field, label]) => <td key={field}>{input(field, label, row[field], faults[field])}</td>)
      )}
      <td>
        <span className={classes.time}>
          {input('minutes', 'Время', exactMinutes(row.duration), faults.duration, DecimalInput)}{' '}
          <small>мин</small>
        </span>
      </td>
      <td className={classes.actions}>
        <RowActions
          of={`уровень ${row.level}`}
          actions={ACTIONS.map(({ label, icon, change, isImpossible }) => ({
            label,
            icon,
            isDisabled: isImpossible?.({ index, isLast }),
            // The index is the one from the last render, while `levels` is the list at the time of
            // the change.
            run: () => onChange((levels) => change(levels, index)),
          }))}
        />
      </td>
    </tr>
  )
})
