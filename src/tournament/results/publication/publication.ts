import type { FeeColumns } from '../../record/fields.ts'
import {
  isFinished,
  isOver,
  TOURNAMENT_STATUS_DOT_COLORS,
  TOURNAMENT_STATUS_LABELS,
} from '../../record/statuses.ts'

/** What the list knows of a tournament. */
export interface PublishableTournament extends FeeColumns {
  id: string
  name: string
  status: string
  start_time: string | null
  finished_at: string | null
  max_players: number | null
  is_published: boolean | null
  is_archived: boolean | null
  /** Made by who looks at it. */
  is_own?: boolean | null
  counts?: { entries: number }
}

type Listed = Pick<PublishableTournament, 'status' | 'is_published' | 'is_archived'>

const SEEN_AS: Record<string, string> = { registration: 'Открыт', running: 'LIVE' }

/** What visitors of the site see of a tournament, in a word. */
export function getPublicationBadge({ status, is_published, is_archived }: Listed) {
  if (is_archived) return { label: 'Архив', color: 'gray' }
  if (!is_published && !isOver(status)) return { label: 'Черновик', color: 'gray' }
  const label = SEEN_AS[status] ?? TOURNAMENT_STATUS_LABELS[status] ?? 'Опубликован'
  return { label, color: TOURNAMENT_STATUS_DOT_COLORS[status] ?? 'gray' }
}

/**
 * What can be done with a tournament as it stands. What was hidden can be shown again. Who may not change it can still
 * publish it.
 */
export const describePublication = ({ status, is_published, is_archived }: Listed, canChange = true) => ({
  canHide: canChange && Boolean(is_published) && !is_archived,
  canPublish: !is_published && !is_archived && status !== 'cancelled',
  canArchive: canChange && isFinished(status) && !is_archived,
})
