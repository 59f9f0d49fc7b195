import { type ReactNode, Suspense } from 'react'
import { useSeen } from './use-seen.ts'

interface LaterProps {
  /** About the room that it will take. */
  height: string
  children: ReactNode
}

/** What stands far down a page: it is fetched, and reads its data, once somebody comes within a screen of it. */
export function Later({ height, children }: LaterProps) {
  const { ref, isSeen } = useSeen<HTMLDivElement>('100%')
  const room = <div ref={ref} style={{ height }} />
  return isSeen ? <Suspense fallback={room}>{children}</Suspense> : room
}
