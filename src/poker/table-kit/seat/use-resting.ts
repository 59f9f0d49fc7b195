import { useEffect, useRef, useState } from 'react'

const OPEN_AFTER_MS = 400
const CLOSE_AFTER_MS = 150

/** Opens once a pointer has rested on something, or a finger was held there; leaves time to go on to what has opened. */
export function useResting() {
  const [isOpen, setOpen] = useState(false)
  const timer = useRef(0)
  useEffect(() => () => clearTimeout(timer.current), [])
  const wait = (next: boolean, ms: number) => {
    clearTimeout(timer.current)
    timer.current = window.setTimeout(setOpen, ms, next)
  }
  return {
    isOpen,
    close: () => wait(false, 0),
    onPoint: (isInside: boolean) => wait(isInside, isInside ? OPEN_AFTER_MS : CLOSE_AFTER_MS),
    handlers: {
      onPointerEnter: () => wait(true, OPEN_AFTER_MS),
      // A finger that is taken away leaves open what it has opened.
      onPointerLeave: ({ pointerType }: React.PointerEvent) => {
        if (pointerType === 'mouse' || !isOpen) wait(false, 0)
      },
      onClick: () => wait(true, 0),
    },
  }
}
