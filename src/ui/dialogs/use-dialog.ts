import { useCallback, useState } from 'react'
import { useLeaving, useLeft } from './left.ts'

/**
 * Whether a dialog is open, and what it is about: that stays while the dialog fades. With a name, one of its own on the page, it is
 * open again when a phone has loaded the page anew.
 */
export function useDialog<Subject>(name?: string) {
  const left = useLeft<{ subject?: Subject }>(name)
  const [subject, setSubject] = useState(left?.subject)
  const [isOpen, setIsOpen] = useState(Boolean(left))
  useLeaving(name, () => (isOpen ? { subject } : undefined))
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
