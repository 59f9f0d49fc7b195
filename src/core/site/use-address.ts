import { type NavigateOptions, useLocation, useSearchParams } from 'react-router'
import { readEntryState } from '@/ui/dialogs/history-entry.ts'

/**
 * What the address says behind its question mark, and the way to change it. The window knows at once what was pressed
 * a moment ago, the router only once that is drawn: whoever builds on the router's undoes it.
 */
export function useAddress() {
  const [search, setSearch] = useSearchParams()
  const { pathname } = useLocation()
  const change = (edit: (search: URLSearchParams) => void, options?: NavigateOptions) => {
    if (isLeft(pathname)) return
    const next = new URLSearchParams(location.search)
    edit(next)
    setSearch(next, { state: readEntryState(), ...options })
  }
  return { search, change }
}

/** Whether another page is on its way already while this one is still drawn. */
export const isLeft = (pathname: string) => new URL(pathname, location.origin).pathname !== location.pathname
