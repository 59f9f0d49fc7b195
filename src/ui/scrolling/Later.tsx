import { type ReactNode, Suspense, useState } from 'react'
import { useIsPrinted } from '../theme/use-screen.ts'
import { useSeen } from './use-seen.ts'

interface LaterProps {
  /** About the room that it will take. */
  height: string
  /** The page was opened for the sake of it: then it comes at once. */
  isMeant?: boolean
  children: ReactNode
}

/** What stands far down a page: it is fetched, and reads its data, once somebody comes within a screen of it. */
export function Later({ height, isMeant, children }: LaterProps) {
  const [wasMeant] = useState(isMeant)
  const { ref, isSeen } = useSeen<HTMLDivElement>('100%')
  const isPrinted = useIsPrinted()
  const room = <div ref={ref} style={{ height: isPrinted ? 0 : height }} />
  return isSeen || wasMeant ? <Suspense fallback={room}>{children}</Suspense> : room
}
