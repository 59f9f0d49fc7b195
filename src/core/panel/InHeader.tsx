import { createContext, type ReactNode, useContext } from 'react'
import { createPortal } from 'react-dom'

/** The place in the panel's header for what an open tab keeps in sight. */
export const HeaderPlace = createContext<HTMLElement | null>(null)

export function InHeader({ children }: { children: ReactNode }) {
  const place = useContext(HeaderPlace)
  return place && createPortal(children, place)
}
