import { useQuery } from '@tanstack/react-query'
import { useCmsContent } from '@/core/site/cms-content.ts'

export type Written = Readonly<Record<string, string | undefined>>

const NOTHING: Written = {}

/** What the editors of the front page have written themselves. */
export function useWritten(): Written {
  const { content } = useCmsContent('home')
  const { data: written = NOTHING } = useQuery({
    queryKey: ['written-for-home', content],
    queryFn: async () => (await import('./edited-page.ts')).leaveOutSamples(content),
    enabled: Object.keys(content).some((key) => !key.startsWith('seo_')),
    staleTime: Number.POSITIVE_INFINITY,
  })
  return written
}
