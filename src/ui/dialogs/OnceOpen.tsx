import { type ReactNode, Suspense, useState } from 'react'

/** A dialog made with `lazy` is fetched when it is first opened. It stays from then on, so that it can fade. */
export function OnceOpen({ isOpen, children }: { isOpen: boolean; children: ReactNode }) {
  const [isNeeded, setIsNeeded] = useState(isOpen)
  if (isOpen && !isNeeded) setIsNeeded(true)
  return isNeeded && <Suspense>{children}</Suspense>
}
