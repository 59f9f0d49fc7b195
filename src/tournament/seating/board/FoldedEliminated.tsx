/*
 * Lists a panel's eliminated entries in a collapsed block, passing the panel on whole so that
 * EntryList takes what it needs from it.
 */
import { EntryList } from '../entries/EntryList.tsx'
import type { EntryPanel } from '../use-entry-panel.tsx'
import classes from './FoldedEliminated.module.css'

/** Who is out, folded away until somebody comes back. */
export function FoldedEliminated({ panel, title = 'Выбывшие' }: { panel: EntryPanel; title?: string }) {
  const { eliminated } = panel.lists
  // With nobody out the block is omitted, so the list needs no empty state.
  if (!eliminated.length) return null
  return (
    <details className={classes.section}>
      <summary>
        {title} ({eliminated.length})
      </summary>
      <EntryList panel={panel} entries={eliminated} rowActions={panel.rowActions.eliminated} empty={null} />
    </details>
  )
}
