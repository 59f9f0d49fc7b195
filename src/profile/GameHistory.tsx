/*
 * Lists tournament results as rows: the place in front, the date, format, knockouts and who
 * knocked him out in the caption, and the change of points on the right. Callers can replace the
 * date format and the line below the change, and the helpers further down supply the defaults.
 */
import { Anchor } from '@mantine/core'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { getFormatText } from '@/tournament/schedule/own-places.ts'
import { formatNumber, formatShortDate } from '@/ui/format.ts'
import { PlaceBadge } from '@/ui/PlaceBadge.tsx'
import { PointsChange } from '@/ui/PointsChange.tsx'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import classes from './GameHistory.module.css'
import type { ProfileResult } from './queries.ts'

interface GameHistoryProps {
  /**
   * Drawn in the order given; nothing here sorts them, so the caller has to pass the newest first.
   */
  results: ProfileResult[]
  when?: (at: string) => string
  /** Below the change: the rating afterwards, unless something else says more. */
  below?: (result: ProfileResult) => ReactNode
  /**
   * Without it a row gets no click handler at all, rather than one that does nothing.
   */
  onOpen?: (result: ProfileResult) => void
}

/** Finished tournaments, the newest first. */
export const GameHistory = ({
  results,
  when = formatShortDate,
  below = showRating,
  onOpen,
}: GameHistoryProps) => (
  <RowList rows={results}>
    {(result) => (
      <Row
        key={result.id}
        leading={<PlaceBadge place={result.position} />}
        title={result.tournament_name}
        caption={
          <>
            <span>{when(result.created_at)}</span>
            {result.tournament_format && <span>{getFormatText(result.tournament_format)}</span>}
            {result.knockouts_count > 0 && <span>{describeKnockouts(result)}</span>}
            {result.knocker_id && (
              <span>
                выбил{' '}
                <Anchor component={Link} to={`/player/${result.knocker_id}`} size="sm">
                  {result.knocker_name}
                </Anchor>
              </span>
            )}
          </>
        }
        figure={
          <>
            <PointsChange points={result.elo_change} />
            <small className={classes.below}>{below(result)}</small>
          </>
        }
        onClick={onOpen && (() => onOpen(result))}
      />
    )}
  </RowList>
)

/**
 * Declared below the component that uses it as a default. That works because defaults are read
 * when the component is called, after the module has run.
 */
const showRating = ({ elo_after }: ProfileResult) => `${formatNumber(elo_after)} RPS`

/**
 * Three knockouts with a bounty of 500 read "🥊 3 (+500)"; a bounty of 0 or null leaves out the
 * brackets.
 */
const describeKnockouts = ({ knockouts_count, knockout_bounty_earned }: ProfileResult) =>
  `🥊 ${knockouts_count}${knockout_bounty_earned ? ` (+${formatNumber(knockout_bounty_earned)})` : ''}`
