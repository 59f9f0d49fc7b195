import { type NavigateOptions, useSearchParams } from 'react-router'
import { findChoice, keepChoice } from '@/core/device/window-choice.ts'

const OPEN_CLUB = 'tav-open-club'

/** Which of his clubs somebody runs: the one that the address names, else the one that was open last. */
export const findChosenClub = (address: URLSearchParams) => address.get('club') ?? findChoice(OPEN_CLUB)

export const keepOpenClub = (id: string) => keepChoice(OPEN_CLUB, id)

export function useChosenClub() {
  const [search, setSearch] = useSearchParams()
  const choose = (id: string, options?: NavigateOptions) => setSearch({ club: id }, options)
  return { named: search.get('club'), chosen: findChosenClub(search), choose }
}
