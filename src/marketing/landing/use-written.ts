import { useMemo } from 'react'
import { useCmsContent } from '@/core/content/cms-content.ts'
import type { Written } from './front-page-texts.ts'

/** What the editors of the front page have written; where a text is empty, the page keeps its own. */
export function useWritten(): Written {
  const { content } = useCmsContent('home')
  return useMemo(
    () => Object.fromEntries(Object.entries(content).filter(([, text]) => text.trim())),
    [content],
  )
}
