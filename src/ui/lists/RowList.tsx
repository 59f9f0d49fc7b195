import type { ReactNode } from 'react'
import classes from './RowList.module.css'
import { Stretches } from './Stretches.tsx'

interface RowListProps<T> {
  rows: readonly T[]
  /** Draws a `Row`, or a component around one; each with its `key`. */
  children: (row: T) => ReactNode
  /** They hardly say more than a name: low, and side by side where there is room. */
  areShort?: boolean
}

/**
 * People or things one below the other; a thousand of them scroll smoothly.
 *
 *     <RowList rows={members}>
 *       {(member) => <Row key={member.id} title={member.name} />}
 *     </RowList>
 *
 * For rows that are compared by their figures, sorted and searched there is `DataTable`.
 */
export const RowList = <T,>({ rows, children, areShort }: RowListProps<T>) => (
  <div className={classes.list} data-short={areShort}>
    <Stretches rows={rows}>{children}</Stretches>
  </div>
)
