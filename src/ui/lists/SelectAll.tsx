import { VisuallyHidden } from '@mantine/core'
import classes from './RowTick.module.css'
import { type Selection, tickAll } from './selection.ts'

interface SelectAllProps {
  /** What the search and the filters have left. */
  rows: readonly { id: string }[]
  selection: Selection
  showsLabel?: boolean
  label?: string
}

/** Ticks or clears all rows that are listed; those that a search hides keep their ticks. */
export function SelectAll(props: SelectAllProps) {
  const { rows, selection, showsLabel, label = 'Выбрать все' } = props
  const [ids, setIds] = selection
  const count = rows.filter(({ id }) => ids.has(id)).length
  const isAll = count > 0 && count === rows.length
  return (
    <label className={classes.tick} data-labelled={showsLabel}>
      <input
        type="checkbox"
        ref={(box) => {
          if (box) box.indeterminate = count > 0 && !isAll
        }}
        checked={isAll}
        onChange={() => setIds((before) => tickAll(before, rows, !isAll))}
      />
      {showsLabel ? label : <VisuallyHidden>{label}</VisuallyHidden>}
    </label>
  )
}
