import { shallowEqual } from '@mantine/hooks'
import { useState } from 'react'

/** The same object while nothing in it changes, so that what depends on it needn't be drawn anew. */
export function useSame<T extends object>(value: T): T {
  const [kept, setKept] = useState(value)
  if (shallowEqual(kept, value)) return kept
  setKept(value)
  return value
}
