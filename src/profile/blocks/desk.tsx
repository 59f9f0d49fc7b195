/*
 * Supplies the blocks of the general profile for a wide screen. They are pure functions of the
 * shown profile, apart from what the components they draw do themselves, and they pass lobby and
 * result presses on to the given callbacks. `summary` acts as the gate for the chart and the
 * history, while the figures appear without it and fill the gaps with a hyphen.
 */
import { getRatingBand } from '@/player/ranks/player-statuses.ts'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatNumber, formatSigned } from '@/ui/text/format.ts'
import { EntryRows } from '../entries/EntryRows.tsx'
import { HeadLines } from '../head/HeadLines.tsx'
import { ProfileHead } from '../head/ProfileHead.tsx'
import { ShareProfile } from '../head/ShareProfile.tsx'
import { getPrizeStreak, getRatingChange } from '../history/form.ts'
import { RatingTrend } from '../history/RatingTrend.tsx'
import { RecentForm } from '../history/RecentForm.tsx'
import { WholeHistory } from '../history/WholeHistory.tsx'
import { LiveTournamentBanner } from '../LiveTournamentBanner.tsx'
import classes from '../Profile.module.css'
import { QuickLinks } from '../QuickLinks.tsx'
import type { Block } from './block.ts'
import { Part } from './Part.tsx'

/**
 * The most results that the chart draws; fewer are passed on as they are.
 */
const IN_TREND = 15

/**
 * `||` and not `??`: a progress of 0 also gives way to the rating band, so the bar then shows
 * where the rating stands instead.
 */
export const head: Block = ({ profile, onChooseAvatar }) => (
  <ProfileHead profile={profile} onChooseAvatar={onChooseAvatar} share={<ShareProfile profile={profile} />}>
    <HeadLines
      profile={profile}
      winRateLabel="% винрейт"
      progress={profile.progress || getRatingBand(profile.stats.rating)}
    />
  </ProfileHead>
)

/**
 * Nothing is drawn unless a tournament is being played. The club's name is looked up from that
 * same entry.
 */
export const live: Block = ({ profile: { playing, nameClub }, onOpenLobby }) =>
  playing && (
    <LiveTournamentBanner
      entry={playing}
      club={nameClub(playing)}
      action="Открыть лобби"
      onOpen={onOpenLobby}
    />
  )

/**
 * The fifth place is shared: a player with knockouts sees their number, and one with none, or
 * without a summary, sees his average place. That keeps the row at six figures. The average has
 * one decimal here, so 3 reads as 3.0.
 */
export const figures: Block = ({ profile: { stats, summary, winRate } }) => (
  <Figures
    items={[
      ['Игр', formatNumber(stats.gamesPlayed)],
      ['Побед', formatNumber(stats.wins)],
      ['Топ-3', summary ? formatNumber(summary.topThree) : '-'],
      ['Винрейт', `${winRate}%`],
      summary?.knockouts
        ? ['🥊 Нокауты', formatNumber(summary.knockouts)]
        : ['Ср. место', summary?.averagePlace?.toFixed(1) ?? '-'],
      ['Лучший', summary?.bestPlace ? `#${summary.bestPlace}` : '-'],
    ]}
  />
)

export const trend: Block = ({ profile: { summary, results } }) => {
  // A change of 0 leaves the note beside the title blank.
  const change = getRatingChange(results)
  return (
    summary && (
      <RatingTrend
        title="Динамика RPS"
        note={change !== 0 && <strong>{formatSigned(change)} за период</strong>}
        unit="RPS"
        results={results.slice(0, IN_TREND)}
      />
    )
  )
}

/**
 * Three cases: no `entries` yet draws nothing; an empty list draws nothing while `unheard` still
 * holds something; an empty list with nothing unheard does draw the part, so that
 * `onFindTournament` can be offered there.
 */
export const entries: Block = ({ profile: { entries, unheard }, onOpenLobby, onFindTournament }) =>
  entries &&
  (entries.length > 0 || !unheard.length) && (
    <Part name="tournaments">
      <EntryRows entries={entries} onOpenLobby={onOpenLobby} onFindTournament={onFindTournament} />
    </Part>
  )

/**
 * Needs only the summary, so an empty list of results still reaches `WholeHistory`.
 */
export const history: Block = ({ profile: { summary, results }, onOpenResult }) =>
  summary && <WholeHistory results={results} total={summary.results} onOpen={onOpenResult} />

export const streak: Block = ({ profile: { summary, results } }) => {
  // With a streak of 3 the caption says so and the flame stands beside it; with 0 the caption says
  // there is none. Until there is a summary the caption is left out, but the card itself remains.
  const prizes = getPrizeStreak(results)
  return (
    <Card
      title="Серия призов"
      caption={summary && (prizes ? `${prizes} подряд!` : 'Нет серии')}
      actions={prizes > 0 && <strong>🔥 {prizes}</strong>}
    >
      {results.length > 0 && (
        <>
          <span className={classes.quiet}>Форма (последние 5)</span>
          <RecentForm results={results} />
        </>
      )}
    </Card>
  )
}

export const quickLinks: Block = () => <QuickLinks />
