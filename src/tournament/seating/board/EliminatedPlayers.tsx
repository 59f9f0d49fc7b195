/*
 * Lists a board's eliminated entries in a collapsed block with their count in the summary, taking
 * rows, actions and table size from the board.
 */
import { EntryList } from '../EntryList.tsx'
import type { RowAction } from '../row-actions.ts'
import classes from './EliminatedPlayers.module.css'
import type { Board } from './use-seating-board.ts'

interface EliminatedPlayersProps {
  board: Board
  title: string
  /**
   * Replaced by an empty list once the board is over, so the rows then offer nothing.
   */
  rowActions: RowAction[]
}

/** Who is out, folded away until somebody comes back. */
export function EliminatedPlayers({ board, title, rowActions }: EliminatedPlayersProps) {
  const { eliminated } = board.lists
  // Nothing is drawn for an empty list, which is why EntryList can take null as its empty state.
  if (!eliminated.length) return null
  return (
    <details className={classes.section}>
      <summary>
        {title} ({eliminated.length})
      </summary>
      <EntryList
        entries={eliminated}
        playersPerTable={board.playersPerTable}
        paidPlaces={board.paidPlaces}
        rowActions={board.isOver ? [] : rowActions}
        act={board.act}
        setChips={board.actions.setChips}
        empty={null}
      />
    </details>
  )
}
