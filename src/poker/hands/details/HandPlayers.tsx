/*
 * Lists the players of a hand with their position, starting stack, cards and net result.
 * Everything is worked out for each row from the hand itself, and playerId serves only to mark the
 * viewer's own row. Without it no row is marked as one's own.
 */
import { Badge } from '@mantine/core'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { CardRow } from '../CardRow.tsx'
import { Gain } from '../Gain.tsx'
import type { HandHistoryItem, HandHistoryPlayer, HandOf } from '../hand-record.ts'
import { nameIn } from '../hand-results.ts'
import classes from './HandDetails.module.css'

/**
 * Gives one marker at most, and the dealer comes first: with two players, where the dealer also
 * posts the small blind, he reads "D" and not "SB". A seat missing from the hand matches nobody,
 * since seatNumber is always a number.
 */
function markerOf({ seatNumber }: HandHistoryPlayer, hand: HandHistoryItem) {
  if (seatNumber === hand.dealerSeat) return 'D'
  if (seatNumber === hand.bigBlindSeat) return 'BB'
  return seatNumber === hand.smallBlindSeat ? 'SB' : undefined
}

/** Who sat there, round the table, and what the hand has brought each. */
export const HandPlayers = ({ hand, playerId }: HandOf) => (
  <RowList rows={hand.players}>
    {(player) => {
      const isOwn = player.playerId === playerId
      // Winning takes precedence in the tint, so one's own row is blue only if the hand was not
      // won.
      const hasWon = hand.winners.some((winner) => winner.playerId === player.playerId)
      const name = nameIn(hand, player.playerId)
      const marker = markerOf(player, hand)
      // Net of what he put in: from 1000 to 1150 is a gain of 150, even if the pot paid him 300. A
      // difference of 0 is not shown.
      const gain = player.stackEnd - player.stackStart
      return (
        <Row
          key={player.playerId}
          tint={hasWon ? 'live' : isOwn ? 'blue' : undefined}
          leading={
            <PlayerAvatar player={{ id: player.playerId, name, avatar_url: player.avatarUrl ?? null }} />
          }
          title={
            <>
              {name}{' '}
              {isOwn && (
                <Badge variant="filled" size="sm">
                  Вы
                </Badge>
              )}{' '}
              {marker && (
                <Badge variant="filled" size="sm" color="gray">
                  {marker}
                </Badge>
              )}
            </>
          }
          caption={
            <>
              <span>Стек: {formatNumber(player.stackStart)}</span>
              {player.isFolded && <span>Фолд</span>}
              {player.handRank && <span>{player.handRank}</span>}
            </>
          }
          figure={
            <span className={classes.result}>
              <CardRow cards={player.holeCards} isApart />
              {gain !== 0 && <Gain amount={gain} isTournament={hand.isTournament} />}
            </span>
          }
        />
      )
    }}
  </RowList>
)
