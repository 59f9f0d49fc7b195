import { useIntersection } from '@mantine/hooks'
import type { ReactNode } from 'react'

/** A usual field is one stretch, so that the browser's own search finds everybody. */
const STRETCH = 100
const ROW_HEIGHT = 65
const NEAR = { rootMargin: '1200px 0px' }

interface StretchesProps<T> {
  rows: readonly T[]
  children: (row: T) => ReactNode
}

/** The lists of a `RowList`: what is far from the screen is only room. */
export function Stretches<T>({ rows, children }: StretchesProps<T>) {
  const starts = Array.from({ length: Math.ceil(rows.length / STRETCH) }, (_, index) => index * STRETCH)
  return starts.map((start) => (
    <Stretch key={start} rows={rows.slice(start, start + STRETCH)} isFirst={!start}>
      {children}
    </Stretch>
  ))
}

function Stretch<T>({ rows, isFirst, children }: StretchesProps<T> & { isFirst: boolean }) {
  const { ref, entry } = useIntersection<HTMLUListElement>(NEAR)
  const isNear = entry ? entry.isIntersecting : isFirst
  const height = entry?.boundingClientRect.height ?? rows.length * ROW_HEIGHT
  return (
    <ul ref={ref} style={isNear ? undefined : { height }}>
      {isNear && rows.map(children)}
    </ul>
  )
}
