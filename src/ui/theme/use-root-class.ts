import { useLayoutEffect } from 'react'

/**
 * Marks the whole page as long as a component is shown. `:root:has(…)` would do the same, but then the browser looks
 * through the page again with every change in it.
 */
export function useRootClass(name = '') {
  useLayoutEffect(() => {
    const { classList } = document.documentElement
    classList.add(name)
    return () => classList.remove(name)
  }, [name])
}
