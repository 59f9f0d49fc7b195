/*
 * Turns a list of results into chart points and shows them in a titled card, or an invitation to
 * play while there are fewer than two.
 */
import { lazy, type ReactNode, Suspense } from 'react'
import { Card } from '@/ui/Card.tsx'
import { EmptyState, WaitingRows } from '@/ui/States.tsx'
import type { ProfileResult } from './queries.ts'

/**
 * Loaded on first render, so the chart library stays out of the main bundle; `Suspense` covers the
 * wait.
 */
const RatingChart = lazy(() => import('./RatingChart.tsx'))

interface RatingTrendProps {
  title: string
  /** Beside the title. */
  note: ReactNode
  unit: string
  results: ProfileResult[]
  isLow?: boolean
}

/** The rating after each of the newest results. */
export function RatingTrend({ title, note, unit, results, isLow }: RatingTrendProps) {
  // Results come newest first and the chart runs from old to new. `toReversed` copies, so the
  // caller's array keeps its order.
  const points = results
    .toReversed()
    .map(({ elo_after }, index) => ({ label: `Игра ${index + 1}`, rating: elo_after ?? 0 }))
  return (
    <Card title={title} actions={note}>
      {points.length > 1 ? (
        <Suspense fallback={<WaitingRows count={isLow ? 2 : 3} />}>
          <RatingChart points={points} unit={unit} isLow={isLow} />
        </Suspense>
      ) : (
        <EmptyState title="Сыграйте турниры для графика" />
      )}
    </Card>
  )
}
