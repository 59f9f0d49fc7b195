import type { ReactNode, Ref } from 'react'
import classes from './RowList.module.css'
import { Stretches } from './Stretches.tsx'

interface RowListProps<T> {
  rows: readonly T[]
  /** Draws a `Row`, or a component around one; each with its `key`. */
  children: (row: T) => ReactNode
  /** They hardly say more than a name: low, and side by side where there is room. */
  areShort?: boolean
  ref?: Ref<HTMLDivElement>
}

/**
 * People or things one below the other; a thousand of them scroll smoothly.
 *
 *     <RowList rows={members}>
 *       {(member) => <Row key={member.id} title={member.name} />}
 *     </RowList>
 *
 * For rows that are compared by their figures, sorted and searched there is `DataTable`; for those whose buttons are pressed one
 * after another `StillRowList`.
 */
export const RowList = <T,>({ rows, children, areShort, ref }: RowListProps<T>) => (
  <div ref={ref} className={classes.list} data-short={areShort}>
    <Stretches rows={rows}>{children}</Stretches>
  </div>
)
