import { flushSync } from 'react-dom'
import { useLasting } from '@/ui/dialogs/left.ts'
import { mayLeave } from '@/ui/dialogs/unsaved-work.ts'

/** Which record of a list is being edited; a new one may begin with values of its own. */
export interface RecordEditing<Defaults = object> {
  isOpen: boolean
  isNew: boolean
  defaults?: Defaults
  isEdited(id: string): boolean
  add(defaults?: Defaults): void
  edit(id: string): void
  close(): void
}

/** One form is open at a time; what was typed in another is asked about first. */
export function useRecordEditing<Defaults = object>(): RecordEditing<Defaults> {
  const [open, setOpen] = useLasting<{ id?: string; defaults?: Defaults } | null>('record', null)
  const change = async (next: typeof open) => {
    if (!(await mayLeave())) return
    // What was typed for the one before doesn't stand in the next.
    flushSync(() => setOpen(null))
    setOpen(next)
  }
  return {
    isOpen: open !== null,
    isNew: open !== null && !open.id,
    defaults: open?.defaults,
    isEdited: (id) => open?.id === id,
    add: (defaults) => change({ defaults }),
    edit: (id) => change({ id }),
    close: () => setOpen(null),
  }
}
