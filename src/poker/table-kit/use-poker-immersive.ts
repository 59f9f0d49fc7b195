import { useEffect } from 'react'

/** The page behind a table lets the table's own background through. */
export function usePokerImmersive() {
  useEffect(() => {
    const page = document.documentElement
    page.classList.add('poker-immersive')
    return () => page.classList.remove('poker-immersive')
  }, [])
}
