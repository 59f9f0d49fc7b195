/*
 * Supplies the blocks of the general profile for a phone, where they are kept shorter than on a
 * wide screen. The functions take the shown profile, cut `results` from the front, which relies on
 * the newest coming first, and hand the pieces to display components. Chart, form and history
 * vanish when there is too little to show. Presses on entries and results go back through the
 * callbacks.
 */
import { Figures } from '@/ui/figures/Figures.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, formatNumber } from '@/ui/text/format.ts'
import { EntryCards } from '../entries/EntryCards.tsx'
import { HeadLines } from '../head/HeadLines.tsx'
import { ProfileHead } from '../head/ProfileHead.tsx'
import { ShareProfile } from '../head/ShareProfile.tsx'
import { getPointsWon, getPrizeStreak } from '../history/form.ts'
import { GameHistory } from '../history/GameHistory.tsx'
import { RecentForm } from '../history/RecentForm.tsx'
import { RecentTrend } from '../history/RecentTrend.tsx'
import { LiveTournamentBanner } from '../LiveTournamentBanner.tsx'
import classes from '../Profile.module.css'
import { PokerLinks } from '../QuickLinks.tsx'
import type { Block } from './block.ts'
import { Part } from './Part.tsx'

/**
 * Covers both the points figure and the chart, so the two speak of the same games.
 */
const RECENT = 10
/**
 * The history here is a short excerpt, and the rest isn't offered in this block.
 */
const IN_HISTORY = 5

/**
 * Gives `HeadLines` neither a label for the win rate nor a progress, which leaves both to that
 * component.
 */
export const head: Block = ({ profile, onChooseAvatar }) => (
  <ProfileHead profile={profile} onChooseAvatar={onChooseAvatar} share={<ShareProfile profile={profile} />}>
    <HeadLines profile={profile} />
  </ProfileHead>
)

export const live: Block = ({ profile: { playing, nameClub }, onOpenLobby }) =>
  playing && (
    <LiveTournamentBanner entry={playing} club={nameClub(playing)} action="Открыть" onOpen={onOpenLobby} />
  )

export const figures: Block = ({ profile: { stats, summary, results, winRate } }) => {
  // The points are summed over these games alone, and the caption counts what is really there: 7
  // results read as points for 7 games. With none the caption is dropped. The prize streak gets
  // the full list, since cutting it would cap a longer run at ten.
  const recent = results.slice(0, RECENT)
  return (
    <Figures
      items={[
        ['Win Rate', `${winRate}%`],
        ['Ср. позиция', summary?.averagePlace ?? '—'],
        [
          'RPS',
          summary ? formatNumber(getPointsWon(recent)) : '—',
          recent.length > 0 && `за ${counted(recent.length, ['игру', 'игры', 'игр'])}`,
        ],
        ['Лучшее место', summary?.bestPlace ?? '—'],
        ['Серия призов', summary ? getPrizeStreak(results) : '—'],
        summary?.knockouts
          ? ['🥊 Нокауты', formatNumber(summary.knockouts)]
          : ['Всего игр', formatNumber(stats.gamesPlayed)],
      ]}
    />
  )
}

/**
 * Two results are the least that make a trend. The current rating comes from `stats` and not from
 * the newest result.
 */
export const trend: Block = ({ profile: { stats, results } }) =>
  results.length > 1 && <RecentTrend rating={stats.rating} results={results.slice(0, RECENT)} />

export const form: Block = ({ profile: { results } }) => {
  // Counted over all results, so it can exceed the five places shown below it: a run of 8 still
  // reads as 8.
  const streak = getPrizeStreak(results)
  return (
    results.length > 0 && (
      <Card title="Форма (последние 5)" actions={streak > 0 && <span>🔥 {streak} подряд</span>}>
        <RecentForm results={results} />
      </Card>
    )
  )
}

export const entries: Block = ({ profile: { entries, unheard }, onOpenLobby, onFindTournament }) =>
  // While a club's entry waits to be heard, nobody reads that he has none.
  entries &&
  (entries.length > 0 || !unheard.length) && (
    <Part name="tournaments">
      <EntryCards entries={entries} onOpenLobby={onOpenLobby} onFindTournament={onFindTournament} />
    </Part>
  )

export const history: Block = ({ profile, onOpenResult }) => {
  // The caption uses the length after the cut, so a player with 3 games reads about the last 3 and
  // not the last 5.
  const results = profile.results.slice(0, IN_HISTORY)
  return (
    results.length > 0 && (
      <section className={classes.section}>
        <SectionHeading title="История игр" caption={`Последние ${results.length}`} />
        <GameHistory results={results} onOpen={onOpenResult} />
      </section>
    )
  )
}

/**
 * Takes nothing from the profile; the links depend on which screens the site has.
 */
export const pokerLinks: Block = () => <PokerLinks />
