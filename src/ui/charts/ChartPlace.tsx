import type { ReactNode } from 'react'
import { useSeen } from '@/ui/scrolling/use-seen.ts'

interface ChartPlaceProps {
  height: number
  width?: number
  children: ReactNode
}

/** Keeps a chart's place, and has it drawn once somebody comes near: drawing several at once holds a phone up. */
export function ChartPlace({ height, width, children }: ChartPlaceProps) {
  const { ref, isSeen } = useSeen<HTMLDivElement>('200px 0px')
  return (
    <div ref={ref} style={{ minHeight: height, width }}>
      {isSeen && children}
    </div>
  )
}
