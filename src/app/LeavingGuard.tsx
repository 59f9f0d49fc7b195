import { useEffect, useLayoutEffect, useRef } from 'react'
import { useLocation, useNavigate, useNavigationType } from 'react-router'
import { entryOf, secondEntries } from '@/core/site/history-entry.ts'
import { useLayersWithoutEntry } from '@/ui/dialogs/layers.ts'
import { hasUnsavedWork, mayLeave } from '@/ui/dialogs/unsaved-work.ts'

// Loaded anew, a page still has it.
if (history.state?.isSecond) secondEntries.add(entryOf(history.state))

/** Telegram's own Back button closes what is open there. */
const hasBackButton = () => 'WebApp' in ((window as { Telegram?: object }).Telegram ?? {})

/**
 * The browser's Back button first closes what lies over a page. Before it, or a link, takes a form away that isn't saved,
 * it asks.
 */
export function LeavingGuard() {
  const navigate = useNavigate()
  const location = useLocation()
  const navigation = useNavigationType()
  const layers = useLayersWithoutEntry()
  const latest = useRef({ navigate, layers, entry: 0 })
  Object.assign(latest.current, { navigate, layers })
  // biome-ignore lint/correctness/useExhaustiveDependencies: each address is an entry of its own
  useEffect(() => {
    const entry = entryOf(history.state)
    latest.current.entry = entry
    if (navigation === 'PUSH') secondEntries.delete(entry)
  }, [location])

  useEffect(() => {
    const { entry } = latest.current
    if (!layers.length || secondEntries.has(entry) || hasBackButton()) return
    const second = entry + 1
    history.pushState({ ...history.state, idx: second, isSecond: true }, '')
    secondEntries.add(second)
    latest.current.entry = second
  }, [layers])

  // Before the router listens: browsers tell a window's listeners in the order in which they came.
  useLayoutEffect(() => {
    /** What is due where the step began: this guard has gone back there, and the router needn't know that anybody was away. */
    let onReturn: (() => unknown) | undefined
    /** Whoever was asked goes on. */
    let isAllowed = false

    const followLink = async (event: MouseEvent) => {
      const link = (event.target as Element | null)?.closest?.('a')
      const isPlain = event.button === 0 && !event.metaKey && !event.ctrlKey && !event.shiftKey
      if (!link?.href || link.target || !isPlain || !hasUnsavedWork()) return
      const { origin, pathname, search, hash } = new URL(link.href)
      if (origin !== window.location.origin) return
      event.preventDefault()
      event.stopPropagation()
      if (await mayLeave()) latest.current.navigate(pathname + search + hash)
    }
    const stepThroughHistory = (event: PopStateEvent) => {
      const { entry, layers } = latest.current
      const goal = entryOf(event.state)
      if (goal === entry) {
        if (!onReturn) return
        event.stopImmediatePropagation()
        onReturn()
        onReturn = undefined
        return
      }
      if (isAllowed) {
        isAllowed = false
        return
      }
      const returnFor = (deed: () => unknown) => {
        event.stopImmediatePropagation()
        onReturn = deed
        history.go(entry - goal)
      }
      const uppermost = layers.at(-1)
      if (goal === entry - 1 && secondEntries.has(entry)) {
        if (uppermost) return returnFor(uppermost.close)
        event.stopImmediatePropagation()
        latest.current.entry = goal
        history.back()
      } else if (hasUnsavedWork()) {
        returnFor(async () => {
          if (!(await mayLeave())) return
          isAllowed = true
          history.go(goal - latest.current.entry)
        })
      }
    }
    document.addEventListener('click', followLink, true)
    window.addEventListener('popstate', stepThroughHistory)
    return () => {
      document.removeEventListener('click', followLink, true)
      window.removeEventListener('popstate', stepThroughHistory)
    }
  }, [])
  return null
}
