import { useCallbackRef } from '@mantine/hooks'
import { useEffect, useRef } from 'react'
import { mayLeave } from '@/ui/dialogs/unsaved-work.ts'
import { useAddress } from '../site/use-address.ts'
import type { TabEntry } from './tabs.ts'

/** What a tab was opened with, such as the part of it to show or whom. */
type TabDetails = Record<string, string | undefined>

export interface OpenTab<Tab extends TabEntry = TabEntry> {
  tab: Tab
  details: TabDetails
  /** Opens a tab; without details as it was left, if it keeps them. Unsaved work is asked about first. */
  open(id: Tab['id'], details?: TabDetails): void
  /** Changes the details of the open tab. Back doesn't stop at each of them. */
  setDetails(details: TabDetails): void
}

interface PlaceInAddress {
  /** What the address calls the tab. */
  name?: string
  /** Entries of the address that belong to the panel around this one; they stay as they are. */
  around?: readonly string[]
}

/** The open tab stands in the address: reload, Back and links from elsewhere lead to it. */
export function useTabInAddress<Tab extends TabEntry>(
  tabs: readonly Tab[],
  { name = 'tab', around = [] }: PlaceInAddress = {},
): OpenTab<Tab> {
  const { search, change } = useAddress()
  const isAround = (key: string) => around.includes(key)
  const details: TabDetails = Object.fromEntries(
    [...search].filter(([key]) => key !== name && !isAround(key)),
  )
  // An address may name a tab that is gone, or one that this person doesn't see.
  const tab = tabs.find(({ id }) => id === search.get(name)) ?? tabs[0]
  if (!tab) throw new Error('A panel needs a tab')

  const left = useRef<Record<string, TabDetails>>({})
  useEffect(() => {
    if (tab.keepsDetails)
      left.current[tab.id] = Object.fromEntries(tab.keepsDetails.map((name) => [name, details[name]]))
  })

  const leadTo = (id: string, details: TabDetails) => (address: URLSearchParams) => {
    for (const key of [...address.keys()]) if (!isAround(key)) address.delete(key)
    address.set(name, id)
    for (const [key, value] of Object.entries(details)) if (value) address.set(key, value)
  }
  // Stays the same function, so that the entries of a navigation are drawn again only when they change.
  const open = useCallbackRef(async (id: Tab['id'], next: TabDetails = left.current[id] ?? {}) => {
    const address = new URLSearchParams(search)
    leadTo(id, next)(address)
    const isHere = String(address) === String(search)
    if (!isHere && !(await mayLeave())) return
    change(leadTo(id, next), { replace: isHere, state: null })
    window.scrollTo(0, 0)
  })
  return {
    tab,
    details,
    open,
    setDetails: (next) => change(leadTo(tab.id, next), { replace: true, state: null }),
  }
}
