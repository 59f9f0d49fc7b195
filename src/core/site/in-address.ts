import { useEffect, useEffectEvent } from 'react'
import { useNavigate } from 'react-router'
import { readEntryState, stepBack } from '@/ui/dialogs/history-entry.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { useAddress } from './use-address.ts'

/**
 * Something that is open over a page stands in the address under a name of its own: it is there again after a
 * reload, links lead to it, and a phone's Back closes it.
 */
export function useInAddress(name: string) {
  const { search, change } = useAddress()
  const navigate = useNavigate()
  const findOpened = () => readEntryState()?.opened
  const forget = () =>
    change(
      (next) => {
        next.delete(name)
        // Something else may have been opened on top of it, and closes with it.
        const opened = findOpened()
        if (opened) next.delete(opened)
      },
      { replace: true, state: null },
    )
  return {
    value: search.get(name),
    open(value: string) {
      const isOpen = new URLSearchParams(location.search).has(name)
      const { depth = 0 } = readEntryState() ?? {}
      change(
        (next) => next.set(name, value),
        isOpen ? { replace: true } : { state: { opened: name, depth: depth + 1 } },
      )
    },
    /** Whoever came by a link has nothing here to go back to. */
    close: () => (findOpened() === name ? stepBack(navigate) : forget()),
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
