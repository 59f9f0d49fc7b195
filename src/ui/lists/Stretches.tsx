import { useIntersection } from '@mantine/hooks'
import type { ReactNode } from 'react'
import { useIsPrinted } from '../theme/use-screen.ts'

/** A usual field is one stretch, so that the browser's own search finds everybody. */
const STRETCH = 100
const ROW_HEIGHT = 65
const NEAR = '1200px 0px'

interface StretchesProps<T> {
  rows: readonly T[]
  /** How many are drawn together. */
  length?: number
  /** What one takes of the height, until a stretch has been drawn. */
  rowHeight?: number
  children: (row: T) => ReactNode
}

/** The lists of a `RowList`: what is far from the screen is only room. */
export function Stretches<T>(props: StretchesProps<T>) {
  const { rows, length = STRETCH, rowHeight = ROW_HEIGHT, children } = props
  const starts = Array.from({ length: Math.ceil(rows.length / length) }, (_, index) => index * length)
  return starts.map((start) => (
    <Stretch
      key={start}
      rows={rows.slice(start, start + length)}
      height={Math.min(length, rows.length - start) * rowHeight}
      isFirst={!start}
    >
      {children}
    </Stretch>
  ))
}

interface StretchProps<T> extends Pick<StretchesProps<T>, 'rows' | 'children'> {
  height: number
  isFirst: boolean
}

function Stretch<T>({ rows, height, isFirst, children }: StretchProps<T>) {
  const { ref, entry } = useIntersection<HTMLUListElement>({
    // Inside another page's frame only a named root is widened.
    root: document,
    rootMargin: NEAR,
  })
  const isPrinted = useIsPrinted()
  const isNear = isPrinted || (entry ? entry.isIntersecting : isFirst)
  const room = entry?.boundingClientRect.height ?? height
  return (
    <ul ref={ref} style={isNear ? undefined : { height: room }}>
      {isNear && rows.map(children)}
    </ul>
  )
}
