import type { Subject } from '@/core/reading/live-changes.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { findLatestFinished } from '../actions.ts'

/** The finished tournament whose results can be counted anew, of one club or of all: the one created last. */
export const useRecountable = (clubId?: string) =>
  useLiveQuery({
    queryKey: ['tournaments', 'recountable', clubId ?? 'all'],
    queryFn: () => findLatestFinished(clubId, 'created_at'),
    follows: (clubId ? `club:${clubId}:tournaments` : 'admin:tournaments') as Subject,
    gatherMs: 1000,
  })
