import { useEffect, useLayoutEffect, useRef } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { entryOf } from '@/core/site/history-entry.ts'
import { hasUnsavedWork, mayLeave } from '@/ui/dialogs/unsaved-work.ts'

/** Asks before a link or the browser's Back button takes a form away that isn't saved. */
export function LeavingQuestion() {
  const navigate = useNavigate()
  const location = useLocation()
  const latest = useRef({ navigate, entry: 0 })
  latest.current.navigate = navigate
  // biome-ignore lint/correctness/useExhaustiveDependencies: each address is an entry of its own
  useEffect(() => {
    latest.current.entry = entryOf(history.state)
  }, [location])

  // Before the router listens: browsers tell a window's listeners in the order in which they came.
  useLayoutEffect(() => {
    /** The next step through the history is this guard's own. */
    let isOwnStep = false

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
    const stepThroughHistory = async (event: PopStateEvent) => {
      const steps = entryOf(event.state) - latest.current.entry
      if (isOwnStep) {
        isOwnStep = false
        // Back where the form is: the router needn't know that anybody was away.
        if (!steps) event.stopImmediatePropagation()
        return
      }
      if (!steps || !hasUnsavedWork()) return
      event.stopImmediatePropagation()
      isOwnStep = true
      history.go(-steps)
      if (!(await mayLeave())) return
      isOwnStep = true
      history.go(steps)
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
