import { useEffect, useState } from 'react'
import { copyText } from './clipboard.ts'

const TICK_MS = 2000

/** For a button that answers with a tick: `done` is also said, unless it is `null`. Gives whether it worked. */
export function useCopying(): [
  isCopied: boolean,
  copy: (text: string, done?: string | null) => Promise<boolean>,
] {
  const [isCopied, setIsCopied] = useState(false)
  useEffect(() => {
    if (!isCopied) return
    const end = setTimeout(() => setIsCopied(false), TICK_MS)
    return () => clearTimeout(end)
  }, [isCopied])
  const copy = async (text: string, done?: string | null) => {
    const hasWorked = await copyText(text, done)
    setIsCopied(hasWorked)
    return hasWorked
  }
  return [isCopied, copy]
}
