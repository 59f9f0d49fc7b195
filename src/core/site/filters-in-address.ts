import { useDebouncedCallback } from '@mantine/hooks'
import { useEffect, useRef, useState } from 'react'
import { useLocation, useSearchParams } from 'react-router'

/**
 * What a list is narrowed or sorted by stands in the address under a name of its own: reload, Back and shared links
 * keep it. The standard stands nowhere.
 *
 *     const [sort, setSort] = useFilterInAddress('sort', 'rating')
 */
export function useFilterInAddress(name: string, standard = '') {
  const [search, setSearch] = useSearchParams()
  const { state } = useLocation()
  const put = (value: string) => {
    // Another filter may have been set since this was drawn.
    const next = new URLSearchParams(location.search)
    if (value && value !== standard) next.set(name, value)
    else next.delete(name)
    setSearch(next, { replace: true, preventScrollReset: true, state })
  }
  return [search.get(name) ?? standard, put] as const
}

const TYPING_PAUSE_MS = 300

/** The same for what is typed: the field answers at once, the address follows in the pauses. */
export function useSearchInAddress(name = 'q') {
  const [stored, store] = useFilterInAddress(name)
  const [typed, setTyped] = useState(stored)
  const written = useRef(stored)
  const storeSoon = useDebouncedCallback((text: string) => {
    written.current = text
    store(text)
  }, TYPING_PAUSE_MS)
  useEffect(() => {
    if (stored === written.current) return
    written.current = stored
    setTyped(stored)
  }, [stored])
  const type = (text: string) => {
    setTyped(text)
    storeSoon(text)
  }
  return [typed, type] as const
}
