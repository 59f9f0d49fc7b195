import { useState } from 'react'

/** The open page of a list, from 1. Once other rows are `chosen`, or another order, it is the first again. */
export function usePage(...chosen: unknown[]): [page: number, turnTo: (page: number) => void] {
  const list = JSON.stringify(chosen)
  const [open, setOpen] = useState({ list, page: 1 })
  return [open.list === list ? open.page : 1, (page) => setOpen({ list, page })]
}
