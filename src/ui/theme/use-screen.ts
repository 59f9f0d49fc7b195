import { useSyncExternalStore } from 'react'
import { type Screen, screens } from './screens.ts'

const paper = matchMedia('print')

let isPrinted = false
const printWatchers = new Set<() => void>()

/** These events leave time to draw more for the paper; that `paper` matches is told too late for that. */
function setIsPrinted(isNow: boolean) {
  isPrinted = isNow
  for (const redraw of printWatchers) redraw()
}
addEventListener('beforeprint', () => setIsPrinted(true))
addEventListener('afterprint', () => setIsPrinted(false))

const watchPrinting = (redraw: () => void) => {
  printWatchers.add(redraw)
  return () => printWatchers.delete(redraw)
}

/** Whether the page is being printed: what is drawn in parts comes whole then. */
export const useIsPrinted = () => useSyncExternalStore(watchPrinting, () => isPrinted)

/**
 * One listener for each width, however many rows ask: React takes a hundred updates in a row, one from each row's
 * own listener, for an endless loop.
 */
function watchWidth(query: string) {
  const width = matchMedia(query)
  let isMet = width.matches
  const askers = new Set<() => void>()
  width.addEventListener('change', () => {
    for (const redraw of askers) redraw()
  })
  return {
    isMet() {
      // A page is printed as it stands: what came in its place would still be loading.
      if (!paper.matches) isMet = width.matches
      return isMet
    },
    subscribe(redraw: () => void) {
      askers.add(redraw)
      return () => askers.delete(redraw)
    },
  }
}

const watched = new Map<Screen, ReturnType<typeof watchWidth>>()

function watch(screen: Screen) {
  const known = watched.get(screen) ?? watchWidth(screens[screen])
  watched.set(screen, known)
  return known
}

export const isScreen = (screen: Screen) => watch(screen).isMet()

/**
 * Whether the screen is that wide, known from the first drawing on. What is typed into or opened must not depend on it: a turned
 * device would lose it.
 */
export function useScreen(screen: Screen) {
  const { subscribe, isMet } = watch(screen)
  return useSyncExternalStore(subscribe, isMet)
}
