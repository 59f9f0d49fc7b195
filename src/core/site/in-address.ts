import { useEffect, useRef } from 'react'
import { useLocation, useNavigate, useSearchParams } from 'react-router'

/**
 * Something that is open over a page stands in the address under a name of its own: it is there again after a
 * reload, links lead to it, and a phone's Back closes it.
 */
export function useInAddress(name: string) {
  const [search, setSearch] = useSearchParams()
  const { state } = useLocation()
  const navigate = useNavigate()
  const put = (value: string | null, replace: boolean) => {
    const next = new URLSearchParams(search)
    if (value) next.set(name, value)
    else next.delete(name)
    // What was opened over it closes with it.
    if (!value && state?.opened) next.delete(state.opened)
    setSearch(next, { replace, preventScrollReset: true, state: value ? { opened: name } : null })
  }
  const value = search.get(name)
  const openedFrom = useRef<Element | null>(null)
  // A dialog that opens without motion takes the focus before it has noted where to give it back.
  useEffect(() => {
    if (value) return
    const timer = setTimeout(() => {
      const { current } = openedFrom
      if (document.activeElement === document.body && current instanceof HTMLElement)
        current.focus({ preventScroll: true })
    }, 50)
    return () => clearTimeout(timer)
  }, [value])
  return {
    value,
    open: (value: string) => {
      openedFrom.current = document.activeElement
      put(value, search.has(name))
    },
    /** Whoever came by a link has nothing here to go back to. */
    close: () => (state?.opened === name ? navigate(-1) : put(null, true)),
  }
}
