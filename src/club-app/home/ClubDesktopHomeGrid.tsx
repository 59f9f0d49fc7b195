/*
 * Lays out a club's start page for a wide screen, with the main sections in one column and
 * HomeAside next to it. A single useHome call supplies the tournaments, board, figures and the
 * openers for tournaments and players, and the same object goes on to the aside, so both columns
 * draw on one set of reads. The club content is likewise read once and serves the look, the news
 * and the aside. News, results, open registrations and figures are left out while they have
 * nothing to show, whereas the slides go through QueryState with their own waiting and empty
 * views.
 */
import { Stack } from '@mantine/core'
import type { ClubRecord } from '@/club/club.ts'
import { useClubContent } from '@/club/content.ts'
import { readDesktopLook } from '@/club/desktop-look.ts'
import { newsOf } from '@/club/news.ts'
import RoleOffers from '@/club/RoleOffers.tsx'
import NextTournament from '@/profile/next-tournament/NextTournament.tsx'
import { LatestResults } from '@/tournament/results/LatestResults.tsx'
import { LiveStrip } from '@/tournament/schedule/cards/LiveStrip.tsx'
import { TournamentLine } from '@/tournament/schedule/cards/TournamentLine.tsx'
import { TournamentSlides } from '@/tournament/schedule/cards/TournamentSlides.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { WaitingRows } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, formatNumber } from '@/ui/text/format.ts'
import { ClubNews } from '../about/ClubNews.tsx'
import { Columns } from '../Columns.tsx'
import type { ClubAppScope } from '../scope.ts'
import { ClubDesktopHero } from './ClubDesktopHero.tsx'
import classes from './ClubDesktopHomeGrid.module.css'
import { HomeAside } from './HomeAside.tsx'
import { HomeTiles } from './HomeTiles.tsx'
import { ShowAll } from './ShowAll.tsx'
import { CLUB_HOME_QUICK_TILES } from './tiles.ts'
import { useHome } from './use-home.ts'

/**
 * The limit for the leaderboard read. HomeAside puts the first three on its podium and lists the
 * rest, so six leaves places 4 to 6 as rows; fewer than three would make it drop its leaders card.
 */
const LEADERS = 6
const SHOWN_NEWS = 5
const SHOWN_RESULTS = 8
/**
 * Caps the open registrations; the link beside their heading leads to the full tab.
 */
const SHOWN_OPEN = 4

/**
 * Russian forms for one, few and many, in that order. A single running tournament is shown by its
 * name, yet the first form is still needed, since 21 takes the singular.
 */
const ARE_PLAYED = ['турнир идёт', 'турнира идут', 'турниров идёт'] as const

/** A club at a desk: what is on, what is new, who leads, and how to get there. */
export function ClubDesktopHomeGrid({ club, openTab }: ClubAppScope & { club: ClubRecord }) {
  const home = useHome(club.id, LEADERS)
  // The tournament opener is renamed because `tournament` is a single row in the list further
  // down.
  const { tournaments, latest, figures, board, player, tournament: details } = home
  const content = useClubContent(club.id)
  // Until the tournaments are read this is an empty list, so the live strip and the open
  // registrations stay hidden instead of failing on undefined.
  const list = tournaments.data ?? []
  // The look gives the hero for an empty schedule, the banner used as this club's picture on the
  // slides, and the switch that can hide the figures even after they have been read.
  const look = readDesktopLook(content.getByKey, club)
  // Both this list and the next are picked from the one tournaments read, so neither costs another
  // request. A tournament with any other status lands in neither of them.
  const running = list.filter(({ status }) => status === 'running')
  const open = list.filter(({ status }) => status === 'registration')
  // The cut comes after newsOf, so these are the first five in the order it returns.
  const news = newsOf(content.getByType).slice(0, SHOWN_NEWS)
  return (
    <Columns aside={<HomeAside club={club} home={home} content={content} openTab={openTab} />}>
      <RoleOffers clubId={club.id} />
      <NextTournament clubId={club.id} onAll={() => openTab.open('profile', { part: 'tournaments' })} />
      {running.length > 0 && (
        <LiveStrip onClick={() => openTab.open('tournaments')}>
          {running.length === 1 ? running[0]?.name : `${counted(running.length, ARE_PLAYED)} прямо сейчас`}
        </LiveStrip>
      )}
      <QueryState
        query={tournaments}
        waiting={<WaitingRows count={1} height="17.75rem" />}
        empty={<ClubDesktopHero look={look} onClick={() => openTab.open('tournaments')} />}
      >
        {(shown) => (
          <TournamentSlides
            tournaments={shown}
            hidesClub
            clubPictures={look.heroBannerUrl ? new Map([[club.id, look.heroBannerUrl]]) : undefined}
            invitation="Зарегистрироваться"
            onOpen={({ id }) => details.open(id)}
          />
        )}
      </QueryState>
      <HomeTiles
        tiles={CLUB_HOME_QUICK_TILES}
        counts={{ tournaments: tournaments.data?.length, players: board?.ranked }}
        openTab={openTab}
      />
      {news.length > 0 && (
        <Card title="Новости клуба" actions={<ShowAll tab="about" openTab={openTab} />}>
          <ClubNews posts={news} />
        </Card>
      )}
      {latest && (
        <LatestResults
          latest={latest}
          shown={SHOWN_RESULTS}
          onPlayerClick={player.open}
          texts={{ title: 'Последние результаты', showAll: 'Показать все', collapse: 'Свернуть' }}
        />
      )}
      {open.length > 0 && (
        <Stack component="section" gap="md">
          <SectionHeading title="Регистрация открыта">
            <ShowAll tab="tournaments" openTab={openTab} />
          </SectionHeading>
          <ul className={classes.lines}>
            {open.slice(0, SHOWN_OPEN).map((tournament) => (
              <TournamentLine
                key={tournament.id}
                tournament={tournament}
                onClick={() => details.open(tournament.id)}
              />
            ))}
          </ul>
        </Stack>
      )}
      {figures && look.showMetricGrid && (
        <Figures
          items={[
            ['Игроков', formatNumber(figures.players)],
            ['Турниров в месяц', formatNumber(figures.tournaments)],
            ['Всего игр', formatNumber(figures.games)],
          ]}
        />
      )}
    </Columns>
  )
}
