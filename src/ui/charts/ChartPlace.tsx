import { useIntersection } from '@mantine/hooks'
import { type ReactNode, useState } from 'react'

const NEAR = { rootMargin: '200px 0px' }

interface ChartPlaceProps {
  height: number
  width?: number
  children: ReactNode
}

/** Keeps a chart's place, and has it drawn once somebody comes near: drawing several at once holds a phone up. */
export function ChartPlace({ height, width, children }: ChartPlaceProps) {
  const { ref, entry } = useIntersection<HTMLDivElement>(NEAR)
  const [isDrawn, setIsDrawn] = useState(false)
  if (entry?.isIntersecting && !isDrawn) setIsDrawn(true)
  return (
    <div ref={ref} style={{ minHeight: height, width }}>
      {isDrawn && children}
    </div>
  )
}
