import { useMemo } from 'react'
import { useCmsContent } from '@/core/content/cms-content.ts'

export type Written = Readonly<Record<string, string | undefined>>

/** What the editors of the front page have written; where a text is empty, the page keeps its own. */
export function useWritten(): Written {
  const { content } = useCmsContent('home')
  return useMemo(
    () => Object.fromEntries(Object.entries(content).filter(([, text]) => text.trim())),
    [content],
  )
}
