import { useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { useLocation, useNavigate, useNavigationType } from 'react-router'
import { serviceWorkers } from '@/core/device/service-workers.ts'
import {
  addSecondEntry,
  afterStep,
  entryOf,
  forgetSecondEntry,
  isSecondEntry,
} from '@/ui/dialogs/history-entry.ts'
import { getLayersWithoutEntry, useLayersWithoutEntry } from '@/ui/dialogs/layers.ts'
import { asksOnWay, isPlace, mayGo } from '@/ui/dialogs/unsaved-work.ts'

/** Telegram's own Back button closes what is open there. */
const hasBackButton = () => 'WebApp' in ((window as { Telegram?: object }).Telegram ?? {})

/**
 * The browser's Back button first closes what lies over a page. Before it, a link or a push takes a form away that isn't
 * saved, or a seat in a game, it asks.
 */
export function LeavingGuard() {
  const navigate = useNavigate()
  const location = useLocation()
  const navigation = useNavigationType()
  const layers = useLayersWithoutEntry()
  /** Where the reader is, which a step through the history tells only afterwards. */
  const open = useRef(0)
  // At once: somebody may go back before anything else has been done about the new page.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each address is an entry of its own
  useLayoutEffect(() => {
    open.current = entryOf()
    if (navigation === 'PUSH') forgetSecondEntry(open.current)
  }, [location])

  useEffect(() => {
    if (!layers.length || hasBackButton()) return
    let isOver = false
    afterStep().then(() => {
      if (!isOver && !isSecondEntry()) open.current = addSecondEntry()
    })
    return () => {
      isOver = true
    }
  }, [layers])

  const follow = useEffectEvent((address: string) => navigate(address))
  // Before the router listens: browsers tell a window's listeners in the order in which they came.
  useLayoutEffect(() => {
    /** What is due where the step began: this guard has gone back there, and the router needn't know that anybody was away. */
    let onReturn: (() => unknown) | undefined
    /** Whoever was asked goes on. */
    let isAllowed = false

    const followIfAllowed = async (address: string) => {
      const { pathname, search, hash } = new URL(address)
      if (await mayGo()) follow(pathname + search + hash)
    }
    const followLink = (event: MouseEvent) => {
      const link = (event.target as Element | null)?.closest?.('a')
      const isPlain = event.button === 0 && !event.metaKey && !event.ctrlKey && !event.shiftKey
      if (!link?.href || link.target || !isPlain) return
      if (link.origin !== window.location.origin || !asksOnWay(link.pathname)) return
      event.preventDefault()
      event.stopPropagation()
      followIfAllowed(link.href)
    }
    /** Somebody has pressed a push. Not every phone asks by itself before a page is led elsewhere. */
    const followPush = ({ data, ports }: MessageEvent) => {
      if (data?.type !== 'OPEN_PAGE') return
      const { pathname } = new URL(data.address)
      const asks = asksOnWay(pathname)
      ports[0]?.postMessage(asks || isPlace(pathname))
      if (asks) followIfAllowed(data.address)
    }
    const stepThroughHistory = (event: PopStateEvent) => {
      const entry = open.current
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
      if (goal === entry - 1 && isSecondEntry(entry)) {
        const uppermost = getLayersWithoutEntry().at(-1)
        if (uppermost) return returnFor(uppermost.close)
        event.stopImmediatePropagation()
        open.current = goal
        history.back()
      } else if (asksOnWay(window.location.pathname)) {
        returnFor(async () => {
          if (!(await mayGo())) return
          isAllowed = true
          history.go(goal - open.current)
        })
      }
    }
    document.addEventListener('click', followLink, true)
    window.addEventListener('popstate', stepThroughHistory)
    serviceWorkers()?.addEventListener('message', followPush)
    return () => {
      document.removeEventListener('click', followLink, true)
      window.removeEventListener('popstate', stepThroughHistory)
      serviceWorkers()?.removeEventListener('message', followPush)
    }
  }, [])
  return null
}
