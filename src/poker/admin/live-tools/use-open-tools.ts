import { useLocation, useSearchParams } from 'react-router'

/** The tournament, the part that is open, and what is switched on there. */
interface OpenTools {
  tournament?: string
  tool?: string
  tv?: 'on'
  bubble?: 'on'
}

/** A television that starts again shows what it has shown: all of it stands in the address. */
export function useOpenTools() {
  const [search, setSearch] = useSearchParams()
  const { state } = useLocation()
  const open: OpenTools = Object.fromEntries(search)
  return [
    open,
    (changes: OpenTools) => {
      const next = new URLSearchParams(location.search)
      for (const [name, value] of Object.entries(changes)) {
        if (value) next.set(name, value)
        else next.delete(name)
      }
      setSearch(next, { replace: true, preventScrollReset: true, state })
    },
  ] as const
}
