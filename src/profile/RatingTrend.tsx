import { lazy, Suspense } from 'react'
import { Card } from '@/ui/Card.tsx'
import { formatSigned } from '@/ui/format.ts'
import { EmptyState, WaitingRows } from '@/ui/States.tsx'
import { getRatingChange } from './form.ts'
import type { ProfileResult } from './queries.ts'

const RatingChart = lazy(() => import('./RatingChart.tsx'))

const IN_CHART = 15

/** The rating after each of the newest results. */
export function RatingTrend({ results }: { results: ProfileResult[] }) {
  const change = getRatingChange(results)
  const points = results
    .slice(0, IN_CHART)
    .toReversed()
    .map(({ elo_after }, index) => ({ label: `Игра ${index + 1}`, rating: elo_after ?? 0 }))
  return (
    <Card title="Динамика RPS" actions={change !== 0 && <strong>{formatSigned(change)} за период</strong>}>
      {points.length ? (
        <Suspense fallback={<WaitingRows count={3} />}>
          <RatingChart points={points} unit="RPS" />
        </Suspense>
      ) : (
        <EmptyState title="Сыграйте турниры для графика" />
      )}
    </Card>
  )
}
