import { useEffect, useState } from 'react'

const SETTLED_AFTER_MS = 10
const TOP_PX = 50

/** Of a page that ends between two pixels. */
const END_PX = 2

/** Where no further move down could bring it back: pages that get shorter move up by themselves, and some bounce at their end. */
const isAtEnd = () => window.scrollY + window.innerHeight > document.documentElement.scrollHeight - END_PX

/** Shown at the top of the page, at its end, and while it moves down; moving up clears the view. */
export function useShownWhileScrolling(): boolean {
  const [isShown, setIsShown] = useState(true)
  useEffect(() => {
    let last = window.scrollY
    let settling: ReturnType<typeof setTimeout> | undefined
    const look = () => {
      const now = window.scrollY
      if (now < TOP_PX || isAtEnd()) setIsShown(true)
      else if (now !== last) setIsShown(now > last)
      last = now
    }
    const scrolled = () => {
      clearTimeout(settling)
      settling = setTimeout(look, SETTLED_AFTER_MS)
    }
    window.addEventListener('scroll', scrolled, { passive: true })
    return () => {
      clearTimeout(settling)
      window.removeEventListener('scroll', scrolled)
    }
  }, [])
  return isShown
}
