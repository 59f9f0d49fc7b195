import { useSearchParams } from 'react-router'

const PARAMETER = 'lobby'

/** The open lobby stands in the address: it is there again after a reload, and a phone's Back closes it. */
export function useLobbyInAddress() {
  const [search, setSearch] = useSearchParams()
  const change = (tournamentId: string | null) => {
    const next = new URLSearchParams(search)
    if (tournamentId) next.set(PARAMETER, tournamentId)
    else next.delete(PARAMETER)
    setSearch(next, { replace: !tournamentId, preventScrollReset: true })
  }
  return { tournamentId: search.get(PARAMETER), open: change, close: () => change(null) }
}
