/*
 * Builds the side column of the ranking from one overview that the page has already loaded;
 * nothing is fetched here. Three cards follow each other: clubs by average rating, players of
 * several clubs, and the month's gainers. Each has its own empty state, so a column without data
 * still keeps its shape. Club rows lead to the club, player rows to the profile over all clubs.
 */
import { ClubLogo } from '@/club/ClubLogo.tsx'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { RATINGS } from '@/player/ratings.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { FirstRows } from '@/ui/lists/FirstRows.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { RevealOnScroll } from '@/ui/scrolling/RevealOnScroll.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { CLUBS, counted, formatNumber, PLAYERS } from '@/ui/text/format.ts'
import { ClubDots } from './ClubDots.tsx'
import { crossProfileOf } from './CrossRatingRow.tsx'
import { MonthRisers } from './MonthRisers.tsx'
import type { CrossRatingOverview } from './queries.ts'

/**
 * The number of clubs passed to FirstRows as shown; places are still counted over the full list.
 */
const SHOWN_CLUBS = 5

/** Which clubs have the strongest players, who plays in several, and who gained most in the last month. */
export function CrossRatingAside({ overview }: { overview: CrossRatingOverview }) {
  // The lists are drawn in the order they arrive, with no sorting here, so the order of bestClubs
  // and risers is what sets the places.
  const { bestClubs, champions, risers } = overview
  // A club's place is its index in the full bestClubs plus one, so the first is #1 and the sixth
  // #6 however many rows are drawn. IndexOf compares by identity: rows must be the same objects as
  // in bestClubs, since a copy would give -1 + 1 and read #0. The growing delays, 0.2, 0.3 and
  // 0.4, let the cards appear one after another.
  return (
    <>
      <RevealOnScroll direction="left" delay={0.2}>
        <Card level={2} title="Рейтинг клубов">
          {!bestClubs.length && <EmptyState title="Пока нет клубов" />}
          <FirstRows rows={bestClubs} shown={SHOWN_CLUBS}>
            {(rows) => (
              <RowList rows={rows}>
                {(club) => (
                  <Row
                    key={club.id}
                    leading={<ClubLogo club={club} />}
                    title={`#${bestClubs.indexOf(club) + 1} ${club.name}`}
                    caption={
                      <>
                        <span>{counted(club.players, PLAYERS)}</span>
                        {club.leader && <span>Лидер: {club.leader}</span>}
                      </>
                    }
                    figure={
                      <>
                        {formatNumber(club.average)}
                        <small>ср. RPS</small>
                      </>
                    }
                    to={`/club/${club.id}`}
                  />
                )}
              </RowList>
            )}
          </FirstRows>
        </Card>
      </RevealOnScroll>
      <RevealOnScroll direction="left" delay={0.3}>
        <Card level={2} title="Мульти-клуб чемпионы">
          {champions.length ? (
            <RowList rows={champions}>
              {(player) => (
                <Row
                  key={player.id}
                  leading={<PlayerAvatar player={player} />}
                  title={player.name}
                  caption={
                    <>
                      <ClubDots clubs={player.clubs} />
                      <span>{counted(player.clubs.length, CLUBS)}</span>
                    </>
                  }
                  figure={
                    <>
                      {formatNumber(player.rating)}
                      <small>{RATINGS.form.unit}</small>
                    </>
                  }
                  to={crossProfileOf(player)}
                />
              )}
            </RowList>
          ) : (
            <EmptyState title="Пока нет мульти-клуб игроков" />
          )}
        </Card>
      </RevealOnScroll>
      <RevealOnScroll direction="left" delay={0.4}>
        <MonthRisers risers={risers} />
      </RevealOnScroll>
    </>
  )
}
