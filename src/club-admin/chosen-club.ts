import { type NavigateOptions, useSearchParams } from 'react-router'

const OPEN_CLUB = 'tav-open-club'

/** Which of his clubs somebody runs: the one that the address names, else this window's, else the last one on this device. */
export const findChosenClub = (address: URLSearchParams) =>
  address.get('club') ?? sessionStorage.getItem(OPEN_CLUB) ?? localStorage.getItem(OPEN_CLUB)

/** For this window, since another one may show another club, and for the next that is opened. */
export function keepOpenClub(id: string) {
  for (const store of [sessionStorage, localStorage]) store.setItem(OPEN_CLUB, id)
}

export function useChosenClub() {
  const [search, setSearch] = useSearchParams()
  const choose = (id: string, options?: NavigateOptions) => setSearch({ club: id }, options)
  return { named: search.get('club'), chosen: findChosenClub(search), choose }
}
