import type { ComponentProps } from 'react'
import { useStayingPut } from '../lists/use-staying-put.ts'
import { CardGrid } from './CardGrid.tsx'

/** A `CardGrid` in which nothing moves under the finger because an earlier press was answered. */
export function StillCardGrid<T extends { id: string }>({
  items,
  ...props
}: Omit<ComponentProps<typeof CardGrid<T>>, 'left' | 'ref'>) {
  const [shown, left, grid] = useStayingPut(items)
  return <CardGrid {...props} items={shown} left={left} ref={grid} />
}
