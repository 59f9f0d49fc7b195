import { TOURNAMENT_STATUS_DOT_COLORS, TOURNAMENT_STATUS_LABELS } from '@/tournament/record/statuses.ts'
import classes from './StatusDot.module.css'

/** Where a tournament stands, without words. */
export const StatusDot = ({ status }: { status: string }) => (
  <i
    className={classes.dot}
    role="img"
    aria-label={TOURNAMENT_STATUS_LABELS[status] ?? status}
    style={{ background: TOURNAMENT_STATUS_DOT_COLORS[status] }}
  />
)
