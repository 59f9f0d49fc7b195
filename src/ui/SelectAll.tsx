/*
 * One checkbox for the listed rows, its state worked out from the shared selection at each render;
 * a press puts a new set in place of the old one.
 */
import { VisuallyHidden } from '@mantine/core'
import classes from './RowTick.module.css'
import type { Selection } from './selection.ts'

interface SelectAllProps {
  /** What the search and the filters have left. */
  rows: readonly { id: string }[]
  selection: Selection
  showsLabel?: boolean
}

/** Ticks or clears all rows that are listed. */
export function SelectAll({ rows, selection: [ids, setIds], showsLabel }: SelectAllProps) {
  // Ticked ids that aren't listed don't count: 2 of 3 listed rows give the mixed state.
  const count = rows.filter(({ id }) => ids.has(id)).length
  const isAll = count === rows.length
  return (
    <label className={classes.tick} data-labelled={showsLabel}>
      <input
        type="checkbox"
        ref={(box) => {
          // HTML has no attribute for this, so it is set on the element itself.
          if (box) box.indeterminate = count > 0 && !isAll
        }}
        checked={isAll}
        onChange={() => setIds(new Set(isAll ? [] : rows.map(({ id }) => id)))}
      />
      {showsLabel ? 'Выбрать все' : <VisuallyHidden>Выбрать все</VisuallyHidden>}
    </label>
  )
}
