import { useLayoutEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import classes from '../Profile.module.css'
import type { PlacedBlock, ShownProfile } from './block.ts'

function buildHome() {
  const home = document.createElement('div')
  home.className = classes.block ?? ''
  return home
}

/** An element for each part, which it keeps on every width: what is typed and opened there moves along with it. */
export const useHomes = (blocks: readonly PlacedBlock[]) => useState(() => blocks.map(buildHome))[0]

function moveHome(home: HTMLElement, next: Element) {
  const { parentNode: place } = next
  if (place && 'moveBefore' in place && home.isConnected) return place.moveBefore(home, next)
  // Elsewhere the focus gets lost on the way.
  const { activeElement: focused } = document
  next.before(home)
  if (focused instanceof HTMLElement && home.contains(focused)) focused.focus({ preventScroll: true })
}

/** Where these parts stand now. Keyboards and screen readers meet them in the order in which they are seen. */
export function Places({ homes }: { homes: HTMLElement[] }) {
  const end = useRef<HTMLSpanElement>(null)
  useLayoutEffect(() => {
    let next: Element | null = end.current
    for (const home of [...homes].reverse()) {
      if (next && next.previousSibling !== home) moveHome(home, next)
      next = home
    }
  })
  return <span ref={end} hidden />
}

interface BlocksProps {
  blocks: readonly PlacedBlock[]
  homes: HTMLElement[]
  isDesk: boolean
  shown: ShownProfile
}

/** What the parts show. It comes after their places, so that each stands on the page before it looks for itself there. */
export const Blocks = ({ blocks, homes, isDesk, shown }: BlocksProps) =>
  blocks.map((block, index) => {
    const home = homes[index]
    return home && createPortal((isDesk ? block.desk : block.phone)?.(shown), home, String(index))
  })
