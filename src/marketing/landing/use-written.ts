import { useMemo } from 'react'
import { useCmsContent } from '@/core/site/cms-content.ts'
import { leaveOutSamples } from './edited-page.ts'

export type Written = Readonly<Record<string, string | undefined>>

/** What the editors of the front page have written themselves. */
export function useWritten(): Written {
  const { content } = useCmsContent('home')
  return useMemo(() => leaveOutSamples(content), [content])
}
