/*
 * Lists played tournaments with the place, the name, a caption of details and the change in
 * rating. Pages adapt it through callbacks for the date, the place where it was played, the text
 * under the change and the click. Nothing here sorts, so the caller has to pass the results in the
 * order they should appear.
 */
import { Anchor } from '@mantine/core'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { formatRps } from '@/tournament/record/money.ts'
import { getFormatText } from '@/tournament/schedule/own-places.ts'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { PointsChange } from '@/ui/marks/PointsChange.tsx'
import { formatNumber, formatShortDate } from '@/ui/text/format.ts'
import type { ProfileResult } from '../queries.ts'

/**
 * The format and whoever knocked the player out are optional, as not every source has them; their
 * parts of the caption are left out then.
 */
type PlayedGame = Pick<
  ProfileResult,
  | 'id'
  | 'position'
  | 'tournament_name'
  | 'created_at'
  | 'elo_change'
  | 'elo_after'
  | 'knockouts_count'
  | 'knockout_bounty_earned'
> &
  Partial<Pick<ProfileResult, 'tournament_format' | 'knocker_id' | 'knocker_name'>>

/**
 * Generic so that the callbacks receive the caller's own type of result, with any fields it has
 * beyond `PlayedGame`.
 */
interface GameHistoryProps<Game extends PlayedGame> {
  results: readonly Game[]
  when?: (at: string) => string
  /** Below the change: the rating afterwards, unless something else says more. */
  below?: (result: Game) => ReactNode
  /** Where it was, on pages that tell of several clubs. */
  where?: (result: Game) => ReactNode
  /**
   * Without it the row gets no click handler at all, instead of one that does nothing.
   */
  onOpen?: (result: Game) => void
}

/** Finished tournaments, the newest first. */
export const GameHistory = <Game extends PlayedGame>({
  results,
  when = formatShortDate,
  below = showRating,
  where,
  onOpen,
}: GameHistoryProps<Game>) => (
  <RowList rows={results}>
    {(result) => (
      <Row
        key={result.id}
        leading={<PlaceBadge place={result.position} />}
        title={result.tournament_name}
        caption={
          <>
            {where?.(result)}
            <span>{when(result.created_at)}</span>
            {result.tournament_format && <span>{getFormatText(result.tournament_format)}</span>}
            {result.knockouts_count > 0 && <span>{describeKnockouts(result)}</span>}
            {result.knocker_id && (
              <span>
                кто выбил:{' '}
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
            <small>{below(result)}</small>
          </>
        }
        onClick={onOpen && (() => onOpen(result))}
      />
    )}
  </RowList>
)

/**
 * The default for `below`. It may be declared after `GameHistory` because the default is looked up
 * only on rendering, when the module has been evaluated.
 */
const showRating = ({ elo_after }: PlayedGame) => formatRps(elo_after)

/**
 * Called only for at least one knockout. With 3 knockouts and a bounty of 50 it gives "🥊 3 (+50)";
 * a bounty of 0 or none leaves just "🥊 3".
 */
const describeKnockouts = ({ knockouts_count, knockout_bounty_earned }: PlayedGame) =>
  `🥊 ${knockouts_count}${knockout_bounty_earned ? ` (+${formatNumber(knockout_bounty_earned)})` : ''}`
