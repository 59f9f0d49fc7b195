import { useEffect, useState } from 'react'

/** Nobody has read yet what appeared so long ago: a press was meant for what lay there before. */
const READING_MS = 500

/** Whether what stands there now has stood long enough to be meant by a press. */
export function useReadTime(shown: unknown) {
  const [read, setRead] = useState<{ shown: unknown }>()
  useEffect(() => {
    const wait = setTimeout(setRead, READING_MS, { shown })
    return () => clearTimeout(wait)
  }, [shown])
  return read !== undefined && read.shown === shown
}
