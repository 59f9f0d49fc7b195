import { useLayoutEffect } from 'react'
import { useLocation, useNavigationType } from 'react-router'
import { insist } from '@/core/pause.ts'
import { keyOfEntry } from '@/ui/dialogs/history-entry.ts'
import { OWN_MOVES } from '@/ui/scrolling/use-led-to.ts'

const STORED = 'scroll_places'
/** A page that has not grown for so long is complete, also over a slow line. */
const GROWS_WITHIN_MS = 20_000
/** Where the place was reached already, what has held the room for something may still go before that comes. */
const SETTLES_WITHIN_MS = 3000

/** How far down each entry of the history was left. */
const places = new Map<string, number>()
/** Where a step through the history leads, until that page is drawn: the one that it leaves may still scroll. */
let goal: { entry: string; place: number } | undefined
let shown: { entry: string; path: string } | undefined
let stopReturning: (() => void) | undefined
/** Until the page is as high as it was, wherever it stands is nobody's choice. */
let isOnWay = false

const nameEntry = (state?: unknown) => `${keyOfEntry(state)} ${location.pathname}`

function watch() {
  history.scrollRestoration = 'manual'
  for (const [entry, place] of JSON.parse(sessionStorage.getItem(STORED) ?? '[]')) places.set(entry, place)
  // Who comes by a link, also from another site, has left the page nowhere.
  const [loading] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  if (loading?.type === 'navigate') places.delete(nameEntry())
  window.addEventListener('pagehide', () => sessionStorage.setItem(STORED, JSON.stringify([...places])))
  window.addEventListener('popstate', ({ state }) => {
    const entry = nameEntry(state)
    // The router hears of it first, and draws at once what it has.
    if (entry !== shown?.entry) goal = { entry, place: places.get(entry) ?? 0 }
  })
  const remember = () => isOnWay || places.set(nameEntry(), window.scrollY)
  window.addEventListener('scroll', remember, { passive: true })
  // Of no use before something was scrolled.
  const keepWhenTurned = () => insist(() => import('./turned-places.ts'))
  window.addEventListener('scroll', keepWhenTurned, { capture: true, once: true })
}

/** The page grows while its content arrives, so the way down has to be tried again. */
function returnTo(place: number) {
  window.scrollTo(0, place)
  if (!place) return
  const growth = new ResizeObserver(tryAgain)
  const { style } = document.documentElement
  let limit = setTimeout(stop, GROWS_WITHIN_MS)
  stopReturning = stop
  isOnWay = true
  for (const move of OWN_MOVES) window.addEventListener(move, stop, { capture: true, passive: true })
  // A browser would hold on to what stands there before the page is complete. Below a dialog that closes it is.
  if (shown?.path !== location.pathname || window.scrollY < place) style.overflowAnchor = 'none'
  growth.observe(document.body)

  function stop() {
    growth.disconnect()
    clearTimeout(limit)
    style.overflowAnchor = ''
    for (const move of OWN_MOVES) window.removeEventListener(move, stop, true)
    stopReturning = undefined
    isOnWay = false
  }
  function tryAgain() {
    clearTimeout(limit)
    if (window.scrollY < place) window.scrollTo(0, place)
    isOnWay = window.scrollY < place - 2
    limit = setTimeout(stop, isOnWay ? GROWS_WITHIN_MS : SETTLES_WITHIN_MS)
  }
}

/** A new page opens at its top; Back, Forward and a reload lead to where the page was left. */
export function useScrollPlaces() {
  const { key, pathname } = useLocation()
  const isReturning = useNavigationType() === 'POP'
  // biome-ignore lint/correctness/useExhaustiveDependencies: each entry of the history counts once
  useLayoutEffect(() => {
    if (!shown) watch()
    stopReturning?.()
    const entry = nameEntry()
    if (isReturning) returnTo(goal?.entry === entry ? goal.place : (places.get(entry) ?? 0))
    else if (shown?.path === pathname) places.set(entry, window.scrollY)
    else window.scrollTo(0, 0)
    shown = { entry, path: pathname }
    goal = undefined
  }, [key])
}
