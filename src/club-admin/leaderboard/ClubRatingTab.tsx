/*
 * Shows the club's rating as a podium, four summary figures and a searchable table. The tab loads
 * the rows, which arrive sorted by ELO with rank and win rate already worked out, and hands them
 * to `ClubRating` once they are there. That component draws podium and figures straight from these
 * rows, while the table waits for rows completed with names and distinguishing marks.
 */
import { Stack } from '@mantine/core'
import { Medal } from 'lucide-react'
import { sum } from '@/core/sum.ts'
import { LeaderboardPodium } from '@/player/leaderboard/LeaderboardPodium.tsx'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { useNamedInClub } from '@/player/search/club-names.ts'
import { NameApart } from '@/player/search/NameApart.tsx'
import { useApart } from '@/player/search/use-apart.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { PointsChange } from '@/ui/marks/PointsChange.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { DataTable } from '@/ui/tables/DataTable.tsx'
import type { Column } from '@/ui/tables/data-table.ts'
import { counted, formatNumber, PLAYERS } from '@/ui/text/format.ts'
import { useOpenClub } from '../club-context.tsx'
import { type ClubRatingRow, useClubRating } from './queries.ts'

/**
 * Either addition may be undefined, so whatever shows or searches a row must cope with that.
 */
interface RatedPlayer extends ClubRatingRow {
  apart: string | undefined
  clubName: string | undefined
}

/**
 * `value` gives the bare field and `cell` what is drawn for it. Keep formatted text out of
 * `value`: as strings, "1000" would come before "900".
 */
const COLUMNS: Column<RatedPlayer>[] = [
  {
    id: 'rank',
    heading: '#',
    isMark: true,
    value: ({ rank }) => rank,
    cell: ({ rank }) => <PlaceBadge place={rank} />,
  },
  { id: 'name', heading: 'Игрок', value: ({ name }) => name, cell: NameApart },
  {
    id: 'games',
    heading: 'Игры',
    isFigure: true,
    value: ({ games_played }) => games_played,
  },
  {
    id: 'wins',
    heading: 'Побед',
    isFigure: true,
    // Already a whole per cent: 3 wins in 8 games are 37.5 and arrive as 38. The sign is added for
    // display only.
    value: ({ winRate }) => winRate,
    cell: ({ winRate }) => `${winRate}%`,
  },
  {
    id: 'rating',
    heading: 'ELO',
    isFigure: true,
    isMain: true,
    value: ({ elo_rating }) => elo_rating,
    cell: ({ elo_rating }) => formatNumber(elo_rating),
  },
  {
    id: 'change',
    heading: '±',
    isFigure: true,
    value: ({ change }) => change,
    // A change of 0 gives false, which React draws as nothing, so the cell stays empty instead of
    // showing a zero.
    cell: ({ change }) => change !== 0 && <PointsChange points={change} />,
  },
]

/**
 * Defined outside the component, like the columns, so the table gets the same function on every
 * render.
 */
const showAvatar = (player: ClubRatingRow) => <PlayerAvatar player={player} size={36} />

/** Who has played in the club, by his rating there. */
export default function ClubRatingTab() {
  const { club } = useOpenClub()
  // `data` is undefined until the first answer, so the heading stands without its count while the
  // rows load.
  const rating = useClubRating(club.id)
  return (
    <Stack gap="lg">
      <SectionHeading
        level={1}
        title="Рейтинг клуба"
        caption={rating.data && counted(rating.data.length, PLAYERS)}
      />
      <QueryState query={rating} waiting={<WaitingRows />}>
        {(rows) => <ClubRating clubId={club.id} rows={rows} />}
      </QueryState>
    </Stack>
  )
}

/**
 * Rendered only with loaded rows, which is why the hooks that need them are called here and not in
 * the tab.
 */
function ClubRating({ clubId, rows }: { clubId: string; rows: ClubRatingRow[] }) {
  // Looked up by player id when the table rows are built; a player without an entry gets
  // undefined.
  const apart = useApart(clubId, rows, { hasRatings: true })
  // May be undefined at first. The table then receives undefined rather than an empty list, so it
  // isn't told that nobody has played.
  const named = useNamedInClub(clubId, rows)
  // Used for the average: ratings of 120 and 95 make 215 / 2 = 107.5, shown as 108. The check on
  // `rows.length` below gives 0 for an empty club, where the division would give NaN. The top
  // rating is simply the first row, which relies on the query's descending order.
  const ratings = sum(rows.map(({ elo_rating }) => elo_rating))
  return (
    <>
      <LeaderboardPodium topPlayers={rows} note={({ winRate }) => `${winRate}% побед`} />
      <Figures
        items={[
          ['Всего игр', formatNumber(sum(rows.map(({ games_played }) => games_played)))],
          ['Средний ELO', formatNumber(rows.length ? Math.round(ratings / rows.length) : 0)],
          ['Топ ELO', formatNumber(rows[0]?.elo_rating)],
          ['Активных', formatNumber(rows.length)],
        ]}
      />
      <SectionHeading title="Полный рейтинг" caption={rows.length > 0 && '± — изменение за 30 дней'} />
      <DataTable
        label="Рейтинг клуба"
        rows={named?.map((row) => ({ ...row, apart: apart.get(row.id) }))}
        columns={COLUMNS}
        leading={showAvatar}
        searchedBy={({ name, clubName }) => [name, clubName]}
        empty={<EmptyState icon={Medal} title="Нет данных" text="Рейтинг появится после первого турнира" />}
      />
    </>
  )
}
