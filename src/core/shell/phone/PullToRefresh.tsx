import { useQueryClient } from '@tanstack/react-query'
import { RefreshCw } from 'lucide-react'
import { type ReactNode, type TouchEvent, useRef, useState } from 'react'
import { useRootClass } from '@/ui/theme/use-root-class.ts'
import { pause } from '../../pause.ts'
import classes from './PullToRefresh.module.css'
import { followPull, PULL_REFRESH_THRESHOLD } from './pull.ts'

/** Long enough to be seen when the answer comes at once. */
const SHOWN_MS = 600

/** A finger that pulls the page down from its very top reads everything on it anew, without loading the page. */
export function PullToRefresh({ children }: { children: ReactNode }) {
  useRootClass(classes.pulled)
  const queries = useQueryClient()
  const start = useRef<{ x: number; y: number } | null>(null)
  const [pull, setPull] = useState(0)
  const [isRefreshing, setIsRefreshing] = useState(false)
  const isArmed = pull >= PULL_REFRESH_THRESHOLD

  function begin({ touches, currentTarget, target }: TouchEvent) {
    const finger = touches[0]
    // A dialog over the page tells the page of its touches, too.
    const isOnPage = currentTarget.contains(target as Node)
    const begins = finger && touches.length === 1 && isOnPage && window.scrollY <= 0 && !isRefreshing
    start.current = begins ? { x: finger.clientX, y: finger.clientY } : null
  }
  function move({ touches }: TouchEvent) {
    const finger = touches[0]
    if (!start.current || !finger) return
    const next = followPull(finger.clientX - start.current.x, finger.clientY - start.current.y, pull > 0)
    if (next === null) start.current = null
    else setPull(next)
  }
  async function end() {
    start.current = null
    setPull(0)
    if (!isArmed || isRefreshing) return
    setIsRefreshing(true)
    await queries.refetchQueries({ type: 'active' })
    await pause(SHOWN_MS)
    setIsRefreshing(false)
  }

  const height = isRefreshing ? PULL_REFRESH_THRESHOLD : pull
  const shown = Math.min(1, height / PULL_REFRESH_THRESHOLD)
  return (
    <div
      className={classes.page}
      onTouchStart={begin}
      onTouchMove={move}
      // Whatever the finger has begun on may keep its end for itself.
      onTouchEndCapture={end}
      onTouchCancel={() => setPull(0)}
    >
      {height > 0 && (
        <div
          className={classes.indicator}
          data-armed={isArmed || undefined}
          data-refreshing={isRefreshing || undefined}
          role="status"
          style={{ height }}
        >
          <span style={{ opacity: shown, scale: 0.5 + shown / 2 }}>
            <RefreshCw size={20} aria-hidden />
            {isRefreshing ? 'Обновление...' : isArmed ? 'Отпустите' : 'Потяните вниз'}
          </span>
        </div>
      )}
      {children}
    </div>
  )
}
