/*
 * Reads the latest results and passes them on to be drawn, together with labels from the
 * translations and the parent's press handler.
 */
import { useTranslation } from '@/core/texts/texts.ts'
import { LatestResults } from '@/tournament/results/LatestResults.tsx'
import { useLatestResults } from '@/tournament/results/latest-results.ts'

interface HomeResultsProps {
  shown: number
  onPlayerClick: (id: string) => void
}

/** How the tournament that ended last was played out. */
export function HomeResults({ shown, onPlayerClick }: HomeResultsProps) {
  const { t } = useTranslation()
  const { data: latest } = useLatestResults()
  // Covers loading, failure and no results alike: without data the section takes up no place on
  // the page.
  if (!latest) return null
  return (
    <LatestResults
      latest={latest}
      shown={shown}
      onPlayerClick={onPlayerClick}
      texts={{
        title: t('home.recentResults'),
        showAll: t('common.showAll'),
        collapse: t('common.collapse'),
      }}
    />
  )
}
