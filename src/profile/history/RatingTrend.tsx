/*
 * Turns results that come newest first into a line from oldest to newest inside a titled card,
 * with an empty state while there are fewer than two points.
 */
import type { ReactNode } from 'react'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import type { ProfileResult } from '../queries.ts'
import { RatingChart } from './RatingChart.tsx'

interface RatingTrendProps {
  title: string
  /** Beside the title. */
  note: ReactNode
  unit: string
  results: ProfileResult[]
  /** Only the line. */
  isLow?: boolean
}

/** The rating after each of the newest results. */
export function RatingTrend({ title, note, unit, results, isLow }: RatingTrendProps) {
  // toReversed copies, so the caller's array keeps its order. Numbering follows the reversal: the
  // oldest result given is number 1.
  const points = results
    .toReversed()
    .map(({ elo_after }, index) => ({ label: `Игра ${index + 1}`, rating: elo_after ?? 0 }))
  return (
    <Card title={title} actions={note}>
      {points.length > 1 ? (
        <RatingChart points={points} unit={unit} hasAxes={!isLow} isLow={isLow} />
      ) : (
        <EmptyState title="Сыграйте турниры для графика" />
      )}
    </Card>
  )
}
