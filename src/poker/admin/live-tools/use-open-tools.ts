import { useLocation, useSearchParams } from 'react-router'

/** The tournament, the part that is open, and what is switched on there. */
interface OpenTools {
  tournament?: string
  tool?: string
  tv?: 'on'
  bubble?: 'on'
}

/** All of it is kept in the address, so that a television shows the same again after a restart. */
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
