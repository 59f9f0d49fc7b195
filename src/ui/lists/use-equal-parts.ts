import { replaceEqualDeep } from '@tanstack/react-query'
import { useMemo, useRef } from 'react'

/** Parts that are equal to the last ones stay the same objects, so that a memoised component needn't draw again. */
export function useEqualParts<T>(value: T): T {
  const last = useRef(value)
  return useMemo(() => {
    last.current = replaceEqualDeep(last.current, value)
    return last.current
  }, [value])
}
