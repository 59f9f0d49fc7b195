import type { ComponentProps } from 'react'
import classes from './PlainTable.module.css'

/**
 * A short table that is read as it stands, such as levels or prizes; a cell with `data-figure` ends at the right.
 * Rows that are sorted and searched belong into a `DataTable`.
 */
export const PlainTable = (props: ComponentProps<'table'>) => (
  <div className={classes.room}>
    <table {...props} className={classes.table} />
  </div>
)
