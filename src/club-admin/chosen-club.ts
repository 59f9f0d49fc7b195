import { useEffect } from 'react'
import { type NavigateOptions, useSearchParams } from 'react-router'

const CHOSEN_CLUB = 'tav-open-club'

export const findChosenClub = (address: URLSearchParams) =>
  address.get('club') ?? localStorage.getItem(CHOSEN_CLUB)

/** Which of his clubs somebody runs: the one that the address names, else the last one on this device. */
export function useChosenClub() {
  const [search, setSearch] = useSearchParams()
  const named = search.get('club')
  const chosen = findChosenClub(search)
  useEffect(() => {
    if (chosen) localStorage.setItem(CHOSEN_CLUB, chosen)
  }, [chosen])
  const choose = (id: string, options?: NavigateOptions) => setSearch({ club: id }, options)
  return { named, chosen, choose }
}
