/*
 * Shows a ranking that can be narrowed by period and search and lengthened page by page.
 * `RatingList` holds these choices, passes them to `useLeaderboard` and lets `QueryState` decide
 * between waiting, an empty ranking and the list; `Ranking` then splits the players it got between
 * podium and rows. Two counts are kept apart: `ranked` at zero brings the text for a ranking
 * without players, `found` at zero the one for a player who wasn't found.
 */
import { Button, Stack } from '@mantine/core'
import { Trophy } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { withMore } from '@/core/backend/all-rows.ts'
import { useChoiceInAddress, useSearchInAddress } from '@/core/site/filter-in-address.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import type { RankedPlayer } from '../ranked-player.ts'
import { LeaderboardPodium } from './LeaderboardPodium.tsx'
import { LeaderboardRow } from './LeaderboardRow.tsx'
import { RATING_PERIODS, type RatingPeriod } from './periods.ts'
import { LEADERBOARD_PAGE, type Leaderboard, useLeaderboard } from './queries.ts'
import classes from './RatingList.module.css'

interface RatingListProps {
  /** One club's ranking; without it that of all. */
  clubId?: string
  /**
   * Required here, so podium and rows both call it, and the rows never fall back to their link to
   * the player's page.
   */
  onPlayerClick: (player: RankedPlayer) => void
  /** This page's own words. */
  texts?: Partial<typeof TEXTS>
  /** Between the search and the players. */
  children?: ReactNode
}

/**
 * Pages override single entries through `texts`. The casts widen `columns` and `periods` beyond
 * their defaults, so that a page may name columns or label the periods in its own way.
 */
const TEXTS = {
  find: 'Найти игрока...',
  nobody: 'Пока нет игроков',
  notFound: 'Игрок не найден',
  more: 'Показать ещё',
  loading: 'Загрузка…',
  /** Above the rows, where a page names what stands in them: names and victories, and the rating. */
  columns: undefined as readonly [players: string, victories: string, rating: ReactNode] | undefined,
  periods: RATING_PERIODS as readonly { value: RatingPeriod; label: string }[],
}

/** A whole ranking: the first three, everybody else by page, and whoever is sought, each with his place among all. */
export function RatingList({ clubId, onPlayerClick, texts, children }: RatingListProps) {
  const words = { ...TEXTS, ...texts }
  const [period, choosePeriod] = useChoiceInAddress('period', words.periods)
  const { sought, typed, type } = useSearchInAddress()
  // Kept in this component's state and not reset by a new period or search: a list that was
  // lengthened stays so.
  const [limit, setLimit] = useState(LEADERBOARD_PAGE)
  const query = useLeaderboard({ clubId, period, sought, limit })
  return (
    <Stack gap="lg">
      <Choices label="Период" options={words.periods} value={period} onChange={choosePeriod} />
      <SearchField label="Поиск игрока" placeholder={words.find} value={typed} onChange={type} />
      {children}
      <QueryState
        query={query}
        waiting={<WaitingRows label={words.loading} />}
        isEmpty={({ ranked }) => !ranked}
        empty={
          <EmptyState icon={Trophy} title={words.nobody} text="Рейтинг появится после первого турнира" />
        }
      >
        {(board) => (
          <>
            <Ranking board={board} hasPodium={!sought} words={words} onPlayerClick={onPlayerClick} />
            {board.found > board.players.length && (
              <Button
                variant="default"
                loading={query.isPlaceholderData}
                onClick={() => setLimit(withMore(limit))}
              >
                {words.more}
              </Button>
            )}
          </>
        )}
      </QueryState>
    </Stack>
  )
}

interface RankingProps extends Pick<RatingListProps, 'onPlayerClick'> {
  board: Leaderboard
  hasPodium: boolean
  words: typeof TEXTS
}

function Ranking({ board, hasPodium, words, onPlayerClick }: RankingProps) {
  const { players, found, own } = board
  // Three is also the least that `LeaderboardPodium` draws; with a lower bound here the first
  // players would be cut from the rows and shown nowhere. Of ten players, three go to the podium
  // and seven to the rows; of two, both stay in the rows.
  const standsApart = hasPodium && players.length >= 3
  const rows = standsApart ? players.slice(3) : players
  // `useScreen` comes first because a hook must run on each render; behind `&&` it could be
  // skipped.
  const hasColumns = useScreen('desktop') && Boolean(words.columns)
  return (
    <>
      {standsApart && <LeaderboardPodium topPlayers={players} onPlayerClick={onPlayerClick} />}
      {words.columns && <Columns names={words.columns} />}
      {!found && <EmptyState title={words.notFound} />}
      {rows.length > 0 && (
        <RowList rows={rows}>
          {(player) => (
            <LeaderboardRow
              key={player.id}
              player={player}
              rank={player.place}
              delta={player.change}
              hasColumns={hasColumns}
              isCurrentUser={player.id === own?.id}
              onClick={() => onPlayerClick(player)}
            />
          )}
        </RowList>
      )}
    </>
  )
}

const Columns = ({ names: [players, victories, rating] }: { names: NonNullable<typeof TEXTS.columns> }) => (
  <div className={classes.columns}>
    <span>{players}</span>
    <span>{victories}</span>
    <span>{rating}</span>
  </div>
)
