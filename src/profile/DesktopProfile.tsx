import { PushToggleCard } from '@/core/notifications/PushToggleCard.tsx'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { getRatingBand } from '@/player/ranks/player-statuses.ts'
import { StatusCarousel } from '@/player/ranks/StatusCarousel.tsx'
import { Card } from '@/ui/Card.tsx'
import { Figures } from '@/ui/Figures.tsx'
import { formatNumber } from '@/ui/format.ts'
import { Achievements } from './Achievements.tsx'
import { ClanSection } from './family/ClanSection.tsx'
import { getPrizeStreak } from './form.ts'
import { LiveTournamentBanner } from './LiveTournamentBanner.tsx'
import { OwnClubs } from './OwnClubs.tsx'
import classes from './Profile.module.css'
import { ProfileHead } from './ProfileHead.tsx'
import { QuickLinks } from './QuickLinks.tsx'
import { RatingTrend } from './RatingTrend.tsx'
import { RecentForm } from './RecentForm.tsx'
import { RegistrationRows } from './registrations/RegistrationRows.tsx'
import { PlayerTickets } from './tickets/PlayerTickets.tsx'
import { PROFILE_HEAD, type ProfileArrangementProps } from './use-profile.ts'
import { WholeHistory } from './WholeHistory.tsx'
import { DiamondWallet } from './wallet/DiamondWallet.tsx'

/** The profile in two columns: what happens in the wide one, what he has in the narrow one. */
export function DesktopProfile({
  profile,
  notice,
  onChooseAvatar,
  onOpenLobby,
  onOpenResult,
}: ProfileArrangementProps) {
  const { player, stats, summary, results, playing, registrations } = profile
  const streak = getPrizeStreak(results)
  return (
    <PublicPage
      width="public"
      head={PROFILE_HEAD}
      top={
        (notice || playing) && (
          <>
            {notice}
            {playing && (
              <LiveTournamentBanner registration={playing} action="Открыть лобби" onOpen={onOpenLobby} />
            )}
          </>
        )
      }
      aside={
        <>
          <OwnClubs />
          <Card
            title="Серия призов"
            caption={summary && (streak ? `${streak} подряд!` : 'Нет серии')}
            actions={streak > 0 && <strong>🔥 {streak}</strong>}
          >
            {results.length > 0 && (
              <>
                <span className={classes.quiet}>Форма (последние 5)</span>
                <RecentForm results={results} />
              </>
            )}
          </Card>
          {profile.achievements && <Achievements achievements={profile.achievements} />}
          <StatusCarousel {...stats} manualRank={player.manual_rank} />
          <ClanSection />
          <DiamondWallet playerId={player.id} />
          <PlayerTickets playerId={player.id} />
          <PushToggleCard playerId={player.id} />
          <QuickLinks />
        </>
      }
    >
      <ProfileHead
        profile={profile}
        winRateLabel="% винрейт"
        progress={profile.progress || getRatingBand(stats.rating)}
        onChooseAvatar={onChooseAvatar}
      />
      <Figures
        items={[
          ['Игр', formatNumber(stats.gamesPlayed)],
          ['Побед', formatNumber(stats.wins)],
          ['Топ-3', summary ? formatNumber(summary.topThree) : '-'],
          ['Винрейт', `${profile.winRate}%`],
          summary?.knockouts
            ? ['🥊 Нокауты', formatNumber(summary.knockouts)]
            : ['Ср. место', summary?.averagePlace?.toFixed(1) ?? '-'],
          ['Лучший', summary?.bestPlace ? `#${summary.bestPlace}` : '-'],
        ]}
      />
      {summary && <RatingTrend results={results} />}
      {registrations && <RegistrationRows registrations={registrations} onOpenLobby={onOpenLobby} />}
      {summary && <WholeHistory results={results} total={summary.results} onOpen={onOpenResult} />}
    </PublicPage>
  )
}
