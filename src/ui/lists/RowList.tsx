import type { ReactNode } from 'react'
import classes from './RowList.module.css'
import { Stretches } from './Stretches.tsx'

interface RowListProps<T> {
  rows: readonly T[]
  /** Draws a `Row`, or a component around one; each with its `key`. */
  children: (row: T) => ReactNode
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
export const RowList = <T,>({ rows, children }: RowListProps<T>) => (
  <div className={classes.list}>
    <Stretches rows={rows}>{children}</Stretches>
  </div>
)
