import { useState } from 'react'

/** Whether a dialog is open, and what it is about: that stays while the dialog fades. */
export function useDialog<Subject>() {
  const [subject, setSubject] = useState<Subject>()
  const [isOpen, setIsOpen] = useState(false)
  return {
    subject,
    isOpen,
    open(next?: Subject) {
      setSubject(next)
      setIsOpen(true)
    },
    close: () => setIsOpen(false),
  }
}
