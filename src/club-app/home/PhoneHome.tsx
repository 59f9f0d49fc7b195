/*
 * Stacks the start page of one club, or of all clubs when none is given, in a single column. One
 * useHome call feeds the sections, and each copes with missing data in its own way: the slides
 * wait inside QueryState, the tiles accept unknown counts, and figures, results and leaders appear
 * once their data is there. Taps either switch the tab or open a tournament or player over the
 * page.
 */
import { Anchor, Stack } from '@mantine/core'
import { CalendarDays } from 'lucide-react'
import RoleOffers from '@/club/RoleOffers.tsx'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { LeaderboardPodium } from '@/player/leaderboard/LeaderboardPodium.tsx'
import { PlayerStatsCard } from '@/player/ranks/PlayerStatsCard.tsx'
import NextTournament from '@/profile/next-tournament/NextTournament.tsx'
import { LatestResults } from '@/tournament/results/LatestResults.tsx'
import { EntryButton } from '@/tournament/schedule/cards/EntryButton.tsx'
import { TournamentSlides } from '@/tournament/schedule/cards/TournamentSlides.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import type { ClubAppScope } from '../scope.ts'
import { HomeTiles } from './HomeTiles.tsx'
import { OwnPlace } from './OwnPlace.tsx'
import { ALL_CLUBS_TILES, CLUB_HOME_TILES } from './tiles.ts'
import { useHome } from './use-home.ts'

/**
 * Serves as the read limit, as the least number of players for the podium and as the last place
 * that needs no row of its own. Changing it moves all three: at 6, a club with five ranked players
 * would lose the whole section.
 */
const LEADERS = 3

/** What concerns a player today, then what is going on in the club. */
export function PhoneHome({ club, openTab }: ClubAppScope) {
  // Without a club the undefined id goes to every read, the slides keep showing club names, and
  // the tiles come from ALL_CLUBS_TILES. As for `own`, null hides the statistics card, while
  // undefined still renders it with no position.
  const { tournaments, latest, figures, board, own, tournament, player } = useHome(club?.id, LEADERS)
  // Place 3 is already on the podium, so place 4 is the first to count as below. An undefined
  // place gives false, and the row is then not drawn.
  const isBelow = own?.place !== undefined && own.place > LEADERS
  return (
    <PublicPage width="player">
      <RoleOffers clubId={club?.id} />
      <NextTournament clubId={club?.id} onAll={() => openTab.open('profile', { part: 'tournaments' })} />
      {own !== null && (
        <PlayerStatsCard playerStats={own} position={own?.place} onClick={() => openTab.open('profile')} />
      )}
      <QueryState
        query={tournaments}
        waiting={<WaitingRows count={1} height="17.75rem" />}
        empty={<EmptyState icon={CalendarDays} title="Нет запланированных турниров" />}
      >
        {(list) => (
          <TournamentSlides
            tournaments={list}
            hidesClub={Boolean(club)}
            entry={(one, details) => <EntryButton tournament={one} isInList isOnSlide closed={details} />}
            onOpen={({ id }) => tournament.open(id)}
          />
        )}
      </QueryState>
      <HomeTiles
        tiles={club ? CLUB_HOME_TILES : ALL_CLUBS_TILES}
        counts={{ tournaments: tournaments.data?.length, players: board?.ranked }}
        openTab={openTab}
      />
      {figures && (
        <section>
          <SectionHeading title="Сообщество" />
          <Figures
            items={[
              ['Игроков', formatNumber(figures.players)],
              ['Турниров/мес', formatNumber(figures.tournaments)],
              ['Всего игр', formatNumber(figures.games)],
            ]}
          />
        </section>
      )}
      {latest && <LatestResults latest={latest} onPlayerClick={player.open} />}
      {board && board.players.length >= LEADERS && (
        <Stack component="section" gap="md">
          <SectionHeading title="Топ игроков">
            <Anchor component="button" onClick={() => openTab.open('rating')}>
              Весь рейтинг
            </Anchor>
          </SectionHeading>
          <LeaderboardPodium topPlayers={board.players} onPlayerClick={({ id }) => player.open(id)} />
          {own && isBelow && (
            <OwnPlace own={own} badge="Ваша позиция" onClick={() => openTab.open('rating')} />
          )}
        </Stack>
      )}
    </PublicPage>
  )
}
