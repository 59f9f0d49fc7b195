import { Anchor, Badge, Button, Stack, Text } from '@mantine/core'
import { ArrowRight, Crown } from 'lucide-react'
import type { ReactNode } from 'react'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import type { ClubRecord } from '@/club/club.ts'
import { type ContactKey, givenContacts } from '@/club/contacts.ts'
import { type ClubContent, useClubContent } from '@/club/content.ts'
import { readDesktopLook } from '@/club/desktop-look.ts'
import { newsOf } from '@/club/news.ts'
import RoleOffers from '@/club/RoleOffers.tsx'
import { platformName } from '@/core/site/platform-name.ts'
import { LeaderboardPodium } from '@/player/leaderboard/LeaderboardPodium.tsx'
import { LeaderboardRow } from '@/player/leaderboard/LeaderboardRow.tsx'
import { PlayerStatsCard } from '@/player/ranks/PlayerStatsCard.tsx'
import NextTournament from '@/profile/next-tournament/NextTournament.tsx'
import { LatestResults } from '@/tournament/results/LatestResults.tsx'
import { LiveStrip } from '@/tournament/schedule/cards/LiveStrip.tsx'
import { TournamentLine } from '@/tournament/schedule/cards/TournamentLine.tsx'
import { TournamentSlides } from '@/tournament/schedule/cards/TournamentSlides.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { WaitingRows } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, formatKnown, formatNumber, GAMES, VICTORIES } from '@/ui/text/format.ts'
import { ClubGallery } from '../about/ClubGallery.tsx'
import { ClubNews } from '../about/ClubNews.tsx'
import { ContactRow } from '../about/ContactRow.tsx'
import { Columns } from '../Columns.tsx'
import type { ClubAppScope } from '../scope.ts'
import { ClubDesktopHero } from './ClubDesktopHero.tsx'
import classes from './ClubDesktopHomeGrid.module.css'
import { HomeTiles } from './HomeTiles.tsx'
import { CLUB_HOME_QUICK_TILES } from './tiles.ts'
import { useHome } from './use-home.ts'

const LEADERS = 6
const PODIUM = 3
const SHOWN_NEWS = 5
const SHOWN_RESULTS = 8
const SHOWN_OPEN = 4

const ARE_PLAYED = ['турнир идёт', 'турнира идут', 'турниров идёт'] as const

/** A club at a desk: what is on, what is new, who leads, and how to get there. */
export function ClubDesktopHomeGrid({ club, openTab }: ClubAppScope & { club: ClubRecord }) {
  const { isBoardLoading, board, own, player, ...home } = useHome(club.id, LEADERS)
  const { tournaments, latest, figures, tournament: details } = home
  const content = useClubContent(club.id)
  const list = tournaments.data ?? []
  const look = readDesktopLook(content.getByKey, club)
  const running = list.filter(({ status }) => status === 'running')
  const open = list.filter(({ status }) => status === 'registration')
  const news = newsOf(content.getByType).slice(0, SHOWN_NEWS)
  const all = (tab: 'tournaments' | 'rating' | 'about' | 'contacts') => (
    <Anchor component="button" onClick={() => openTab.open(tab)}>
      Все <ArrowRight size={16} aria-hidden />
    </Anchor>
  )
  return (
    <Columns
      aside={
        <>
          {own !== null ? (
            <PlayerStatsCard
              playerStats={own}
              position={own?.place}
              onClick={() => openTab.open('profile')}
            />
          ) : (
            <Card
              title={club.name}
              caption="Покерный клуб"
              leading={
                club.logo_url ? (
                  <ClubLogo club={club} size={56} />
                ) : (
                  <Crown size={40} color="var(--accent)" aria-hidden />
                )
              }
              footer={
                <Button
                  variant="default"
                  rightSection={<ArrowRight size={16} />}
                  onClick={() => openTab.open('about')}
                >
                  О клубе
                </Button>
              }
            >
              {club.description && <Text lineClamp={2}>{club.description}</Text>}
              <Figures
                isPlain
                items={[
                  ['Игроков', formatKnown(figures?.players)],
                  ['Турниров', formatKnown(tournaments.data?.length)],
                ]}
              />
            </Card>
          )}
          {isBoardLoading && <WaitingRows count={1} height="33rem" />}
          {board && board.players.length >= PODIUM && (
            <Card title="Топ игроков" actions={all('rating')}>
              <LeaderboardPodium topPlayers={board.players} onPlayerClick={({ id }) => player.open(id)} />
              <RowList rows={board.players.slice(PODIUM)}>
                {(one) => (
                  <LeaderboardRow
                    key={one.id}
                    player={one}
                    rank={one.place}
                    isCurrentUser={one.id === own?.id}
                    note={
                      <>
                        <span>{counted(one.games_played, GAMES)}</span>
                        <span>{counted(one.wins, VICTORIES)}</span>
                      </>
                    }
                    onClick={() => player.open(one.id)}
                  />
                )}
              </RowList>
              {own?.place !== undefined && own.place > PODIUM && (
                <RowList rows={[own]}>
                  {(self) => (
                    <LeaderboardRow
                      key={self.id}
                      player={self}
                      rank={self.place ?? 0}
                      isCurrentUser
                      note="Ваше место в клубе"
                      onClick={() => openTab.open('rating')}
                    />
                  )}
                </RowList>
              )}
            </Card>
          )}
          <HomeContacts getByKey={content.getByKey} all={all('contacts')} />
          <ClubGallery getByType={content.getByType} />
          {list.length > 0 && (
            <Card
              above={club.name.toUpperCase()}
              title="Следующий турнир"
              caption="Зарегистрируйтесь заранее"
              actions={
                <Badge variant="filled" size="lg">
                  Играть
                </Badge>
              }
              onClick={() => openTab.open('tournaments')}
            />
          )}
          <Card title={`${platformName()} Platform`}>
            <Figures
              isPlain
              items={[
                ['Стандарт', 'TDA RULES'],
                ['Онлайн', 'Realtime'],
                ['Защита', 'Secure'],
              ]}
            />
          </Card>
        </>
      }
    >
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
        <Card title="Новости клуба" actions={all('about')}>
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
          <SectionHeading title="Регистрация открыта">{all('tournaments')}</SectionHeading>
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

const SHOWN_CONTACTS: ContactKey[] = ['phone', 'address', 'telegram', 'working_hours']

function HomeContacts({ getByKey, all }: Pick<ClubContent, 'getByKey'> & { all: ReactNode }) {
  const contacts = givenContacts(getByKey, SHOWN_CONTACTS)
  if (!contacts.length) return null
  return (
    <Card title="Контакты" actions={all}>
      <Stack gap="xs">
        {contacts.map(({ key, value }) => (
          <ContactRow key={key} contact={key} value={value} />
        ))}
      </Stack>
    </Card>
  )
}
