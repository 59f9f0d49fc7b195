import { useEffect, useState } from 'react'
import { onConnection } from '../backend/connection.ts'

/** The addresses that gave no picture, and how to note one. When a lost connection is back, all are tried again. */
export function useMissingPictures() {
  const [missing, setMissing] = useState<readonly string[]>([])
  useEffect(() => {
    if (missing.length) return onConnection((isBack) => isBack && setMissing([]))
  }, [missing])
  return [missing, (address: string) => setMissing((others) => [...others, address])] as const
}
