/*
 * Supplies the blocks of a club's profile for a wide screen, as functions from the shown profile
 * to what is drawn. They hold no state: figures come from `summary`, `stats` and `results`, and
 * presses go back through the callbacks they are given. Several blocks return nothing when their
 * data is missing or too short, while the figures put a dash in place of a missing value.
 */
import { Facts } from '@/ui/figures/Facts.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, formatNumber, GAMES } from '@/ui/text/format.ts'
import { CurrentRank } from '../head/CurrentRank.tsx'
import { HeadFigures } from '../head/HeadFigures.tsx'
import { ProfileHead } from '../head/ProfileHead.tsx'
import { ShareClubProfile } from '../head/ShareProfile.tsx'
import { getPrizeStreak } from '../history/form.ts'
import { RatingTrend } from '../history/RatingTrend.tsx'
import { RecentForm } from '../history/RecentForm.tsx'
import { WholeHistory } from '../history/WholeHistory.tsx'
import type { Block } from './block.ts'

/**
 * Shared by the chart and by the rows the history shows first.
 */
const RECENT = 10

export const head: Block = ({ profile, onChooseAvatar }) => (
  <ProfileHead
    profile={profile}
    onChooseAvatar={onChooseAvatar}
    share={<ShareClubProfile profile={profile} />}
  >
    <HeadFigures profile={profile} />
  </ProfileHead>
)

export const trend: Block = ({ profile }) => {
  // Cut before counting, so the note tells how many games are really drawn: 12 results read as the
  // last 10, and 4 as the last 4. A single result gives no block, as one point makes no line.
  const results = profile.results.slice(0, RECENT)
  return (
    results.length > 1 && (
      <RatingTrend
        title="Динамика рейтинга ELO"
        note={`Последние ${counted(results.length, GAMES)}`}
        unit="ELO"
        results={results}
        isLow
      />
    )
  )
}

/**
 * A streak of 0 falls through `||` to the dash, whereas `??` keeps any average that is a number.
 */
export const figures: Block = ({ profile: { summary, results } }) => (
  <Figures
    items={[
      ['Avg позиция', summary?.averagePlace ?? '—'],
      ['Топ-3', summary ? formatNumber(summary.topThree) : '—'],
      ['Серия призов', getPrizeStreak(results) || '—'],
      ['Лучший финиш', summary?.bestPlace ? `${summary.bestPlace}-е` : '—'],
    ]}
  />
)

/**
 * The total is taken from `summary` and not from the length of `results`, so both are needed
 * before the list is drawn.
 */
export const history: Block = ({ profile: { summary, results }, onOpenResult }) =>
  summary &&
  results.length > 0 && (
    <WholeHistory
      results={results}
      total={summary.results}
      unit={['запись', 'записи', 'записей']}
      shownFirst={RECENT}
      onOpen={onOpenResult}
    />
  )

/**
 * All results are passed on; `RecentForm` cuts them to the five that the title promises.
 */
export const form: Block = ({ profile: { results } }) =>
  results.length > 0 && (
    <Card title="Последние 5 игр">
      <RecentForm results={results} />
    </Card>
  )

export const rank: Block = ({ profile }) => <CurrentRank profile={profile} />

/**
 * Games and wins come from `stats` and are there without a summary; the average and the top-three
 * count wait for it.
 */
export const statistics: Block = ({ profile: { stats, summary, results, winRate } }) => (
  <Card title="Статистика">
    <Facts
      items={[
        ['Всего турниров', formatNumber(stats.gamesPlayed)],
        ['Побед', formatNumber(stats.wins)],
        ['Win Rate', `${winRate}%`],
        ['Средняя позиция', summary?.averagePlace ?? '—'],
        ['Топ-3 финишей', summary ? formatNumber(summary.topThree) : '—'],
        ['Серия призов', getPrizeStreak(results) || '—'],
      ]}
    />
  </Card>
)
