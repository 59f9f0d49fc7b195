import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'
import type { TableState } from '../table-state.ts'
import { followTable, openTable, type PhaseTimings, type View } from './scenes.ts'
import { createStage, type Layout, type Stage } from './stage.ts'

/** What has changed from one state of the table to the next. */
export function useView(state: TableState, timings: PhaseTimings | null | undefined): View {
  const [view, setView] = useState(() => openTable(state))
  if (view.state === state) return view
  const next = followTable(view, state, timings)
  setView(next)
  return next
}

interface Boxes {
  table: RefObject<HTMLElement | null>
  flights: RefObject<HTMLElement | null>
}

/** Plays what has changed; the next hand breaks off what is left of the last one. */
export function useStage(view: View, layout: Layout, isFast: boolean, { table, flights }: Boxes) {
  const stage = useRef<Stage>(null)
  const now = useRef({ layout, isFast })
  now.current = { layout, isFast }

  useLayoutEffect(() => {
    if (!table.current || !flights.current) return
    stage.current = createStage(table.current, flights.current)
    return () => stage.current?.stop()
  }, [table, flights])

  // biome-ignore lint/correctness/useExhaustiveDependencies: a hand, not what is read of it, ends the scenes
  useLayoutEffect(() => () => stage.current?.stop(), [view.hand])

  useLayoutEffect(
    () => stage.current?.play(view.scenes, now.current.layout, now.current.isFast),
    [view.scenes],
  )

  useEffect(() => {
    const stop = () => document.hidden && stage.current?.stop()
    document.addEventListener('visibilitychange', stop)
    return () => document.removeEventListener('visibilitychange', stop)
  }, [])
}
