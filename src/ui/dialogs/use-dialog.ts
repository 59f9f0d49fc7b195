import { useCallback, useState } from 'react'

/** Whether a dialog is open, and what it is about: that stays while the dialog fades. */
export function useDialog<Subject>() {
  const [subject, setSubject] = useState<Subject>()
  const [isOpen, setIsOpen] = useState(false)
  /** Stays the same between drawings, for rows of long tables. */
  const open = useCallback((next?: Subject) => {
    setSubject(next)
    setIsOpen(true)
  }, [])
  return {
    subject,
    isOpen,
    open,
    close: () => setIsOpen(false),
  }
}

/** What a dialog is about as its list has it now, so that a form hears of what others save; gone from there, as it was. */
export const asListed = <Row extends { id: string }>(rows: readonly Row[], subject: Row | undefined) =>
  rows.find(({ id }) => id === subject?.id) ?? subject

/** What a dialog shows stays while it fades, though nothing is chosen any more. */
export function useLast<T extends string>(value: T | null): T | null {
  const [last, setLast] = useState(value)
  if (value && value !== last) setLast(value)
  return value ?? last
}
