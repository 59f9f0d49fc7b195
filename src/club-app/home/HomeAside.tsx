/*
 * Builds the side column of the desktop start page from what the parent has already read: the
 * functions here call no reading hook and get the useHome result and the club content as props.
 * The first card depends on the visitor's standing, being either their own statistics or a short
 * presentation of the club. Leaders and HomeContacts return null when they have too little to
 * show, so no empty card is left standing. Clicks lead either to another tab through openTab or to
 * a player through the opener inside home.
 */
import { Badge, Button, Stack, Text } from '@mantine/core'
import { ArrowRight, Crown } from 'lucide-react'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import type { ClubRecord } from '@/club/club.ts'
import { type ContactKey, givenContacts } from '@/club/contacts.ts'
import type { ClubContent } from '@/club/content.ts'
import { platformName } from '@/core/site/platform-name.ts'
import { LeaderboardPodium } from '@/player/leaderboard/LeaderboardPodium.tsx'
import { LeaderboardRow } from '@/player/leaderboard/LeaderboardRow.tsx'
import { PlayerStatsCard } from '@/player/ranks/PlayerStatsCard.tsx'
import { WaitingRows } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, formatKnown, GAMES, VICTORIES } from '@/ui/text/format.ts'
import { ClubGallery } from '../about/ClubGallery.tsx'
import { ContactRow } from '../about/ContactRow.tsx'
import type { ClubAppScope } from '../scope.ts'
import { OwnPlace } from './OwnPlace.tsx'
import { ShowAll } from './ShowAll.tsx'
import type { useHome } from './use-home.ts'

/**
 * One number keeps three rules in step: a board with fewer players gets no leaders card, the rows
 * under the podium start at this index, and the visitor's own row is added only for a place beyond
 * it.
 */
const PODIUM = 3

/**
 * The helpers below pick or omit from this type, so each declares just the props it uses.
 */
interface HomeAsideProps extends Pick<ClubAppScope, 'openTab'> {
  club: ClubRecord
  /**
   * Derived from the hook, so a field changed in useHome shows up here as a type change without a
   * second declaration.
   */
  home: ReturnType<typeof useHome>
  content: ClubContent
}

/** Who the visitor is here, who leads, and how to get there. */
export function HomeAside({ club, home, content, openTab }: HomeAsideProps) {
  // Only an exact null brings up the club card. An undefined standing goes on to the player's
  // card, which is why the place is read with `?.` there. While the board is loading, the tall
  // placeholder holds the space that Leaders leaves empty without a board.
  const { own, isBoardLoading } = home
  return (
    <>
      {own === null ? (
        <AboutClub club={club} home={home} openTab={openTab} />
      ) : (
        <PlayerStatsCard playerStats={own} position={own?.place} onClick={() => openTab.open('profile')} />
      )}
      {isBoardLoading && <WaitingRows count={1} height="33rem" />}
      <Leaders home={home} openTab={openTab} />
      <HomeContacts getByKey={content.getByKey} openTab={openTab} />
      <ClubGallery getByType={content.getByType} />
      {Boolean(home.tournaments.data?.length) && (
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
  )
}

/**
 * Stands in for the player's card. A missing logo gives way to a crown and a missing description
 * is left out. The player and tournament counts can still be undefined at this point, so they go
 * through formatKnown instead of formatNumber.
 */
function AboutClub({ club, home, openTab }: Omit<HomeAsideProps, 'content'>) {
  return (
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
          ['Игроков', formatKnown(home.figures?.players)],
          ['Турниров', formatKnown(home.tournaments.data?.length)],
        ]}
      />
    </Card>
  )
}

/**
 * Splits one board in two: the podium gets the whole list, the rows get what follows the third
 * player. With six players the rows hold places at index 3, 4 and 5. The visitor's own row follows
 * for place 12, say, but not for place 2, which the podium covers, nor when the place is
 * undefined.
 */
function Leaders({ home, openTab }: Pick<HomeAsideProps, 'home' | 'openTab'>) {
  const { board, own, player } = home
  // Covers both a board that is not there yet and one with too few players for a podium: two
  // players give no card at all.
  if (!board || board.players.length < PODIUM) return null
  return (
    <Card title="Топ игроков" actions={<ShowAll tab="rating" openTab={openTab} />}>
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
        <OwnPlace own={own} note="Ваше место в клубе" onClick={() => openTab.open('rating')} />
      )}
    </Card>
  )
}

/**
 * Only these keys are asked for here; the link in the card's heading leads to the contacts tab.
 */
const SHOWN_CONTACTS: ContactKey[] = ['phone', 'address', 'telegram', 'working_hours']

function HomeContacts({ getByKey, openTab }: Pick<ClubContent, 'getByKey'> & Pick<ClubAppScope, 'openTab'>) {
  const contacts = givenContacts(getByKey, SHOWN_CONTACTS)
  // Without this a club that has given none of these contacts would show a heading over nothing.
  if (!contacts.length) return null
  return (
    <Card title="Контакты" actions={<ShowAll tab="contacts" openTab={openTab} />}>
      <Stack gap="xs">
        {contacts.map(({ key, value }) => (
          <ContactRow key={key} contact={key} value={value} />
        ))}
      </Stack>
    </Card>
  )
}
