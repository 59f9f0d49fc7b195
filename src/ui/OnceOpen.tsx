import { type ReactNode, Suspense, useEffect, useState } from 'react'

/** A dialog made with `lazy` is fetched when it is first opened. It stays from then on, so that it can fade. */
export function OnceOpen({ isOpen, children }: { isOpen: boolean; children: ReactNode }) {
  const [isNeeded, setIsNeeded] = useState(isOpen)
  if (isOpen && !isNeeded) setIsNeeded(true)
  // The kit's dialogs give the focus back only if they were there, closed, when it was taken.
  useEffect(() => {
    if (!isOpen) return
    const opener = document.activeElement
    return () => {
      if (opener instanceof HTMLElement) opener.focus({ preventScroll: true })
    }
  }, [isOpen])
  return isNeeded && <Suspense>{children}</Suspense>
}
