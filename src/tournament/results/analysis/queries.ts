import type { Subject } from '@/core/live-changes.ts'
import { useLiveQuery } from '@/core/use-live-query.ts'
import { findLatestFinished } from '../actions.ts'

/** The tournament that ended last, of one club or of all. */
export const useLatestFinished = (clubId?: string) =>
  useLiveQuery({
    queryKey: ['tournaments', 'latest finished', clubId ?? 'all'],
    queryFn: () => findLatestFinished(clubId),
    follows: (clubId ? `club:${clubId}:tournaments` : 'tournaments:all') as Subject,
    gatherMs: 1000,
  })
