import { useEffect, useEffectEvent } from 'react'
import { useLocation, useNavigate, useSearchParams } from 'react-router'
import { toast } from '@/ui/feedback/toast.ts'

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
    // Something else may have been opened on top of it, and closes with it.
    if (!value && state?.opened) next.delete(state.opened)
    setSearch(next, { replace, preventScrollReset: true, state: value ? { opened: name } : null })
  }
  return {
    value: search.get(name),
    open: (value: string) => put(value, search.has(name)),
    /** Whoever came by a link has nothing here to go back to. */
    close: () => (state?.opened === name ? navigate(-1) : put(null, true)),
  }
}

/** Whoever follows a link to something that is gone is told so, and the address forgets it. */
export function useGoneFromAddress(isGone: boolean, text: string, forget: () => void) {
  const tell = useEffectEvent(() => {
    toast.info(text)
    forget()
  })
  useEffect(() => {
    if (isGone) tell()
  }, [isGone])
}
