import { useQuery } from '@tanstack/react-query'
import { useCmsContent } from '@/core/site/cms-content.ts'
import { ownTexts } from '@/core/site/edited-page.ts'

export type Written = Readonly<Record<string, string | undefined>>

const NOTHING: Written = {}

/** What the editors of the front page have written themselves. The samples that their form begins with stay out of it. */
export function useWritten(): Written {
  const { content } = useCmsContent('home')
  const { data: written = NOTHING } = useQuery({
    queryKey: ['written-for-home', content],
    async queryFn() {
      const samples = ownTexts((await import('./edited-page.ts')).HOME_PAGE)
      return Object.fromEntries(
        Object.entries(content).filter(([key, text]) => text.trim() && text !== samples[key]),
      )
    },
    enabled: Object.keys(content).some((key) => !key.startsWith('seo_')),
    staleTime: Number.POSITIVE_INFINITY,
  })
  return written
}
