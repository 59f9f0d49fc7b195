import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'
import type { TableState } from '../table-state.ts'
import { type Layout, playScenes } from './play-scenes.ts'
import { followTable, openTable, type PhaseTimings, type View } from './scenes.ts'
import { createStage, type Stage } from './stage.ts'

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

/** Plays what has changed; the next hand, and another size, break off what is left. */
export function useStage(view: View, layout: Layout, isFast: boolean, { table, flights }: Boxes) {
  const stage = useRef<Stage>(null)
  const played = useRef<View['scenes']>(null)
  const { width, height } = layout.room

  useLayoutEffect(() => {
    if (flights.current) stage.current = createStage(flights.current)
  }, [flights])

  // biome-ignore lint/correctness/useExhaustiveDependencies: they end the scenes, which don't read them
  useLayoutEffect(() => () => stage.current?.stop(), [view.hand, width, height])

  // biome-ignore lint/correctness/useExhaustiveDependencies: each change is played once, as the table is then
  useLayoutEffect(() => {
    // The table's size isn't known at the first drawing.
    if (!stage.current || !table.current || !width || played.current === view.scenes) return
    played.current = view.scenes
    stage.current.setPace(isFast ? 2 : 1)
    playScenes(stage.current, table.current, view.scenes, layout)
  }, [view.scenes, width])

  useEffect(() => {
    const stop = () => document.hidden && stage.current?.stop()
    document.addEventListener('visibilitychange', stop)
    return () => document.removeEventListener('visibilitychange', stop)
  }, [])
}
