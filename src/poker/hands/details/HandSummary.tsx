/*
 * Shows how a hand ended: the board, the viewer's own cards and the winners. Sections for the
 * cards and the winners appear only if the record has them, while the board section stays and says
 * so when no card was dealt to it.
 */
import { Trophy } from 'lucide-react'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { CardRow } from '../CardRow.tsx'
import type { HandOf } from '../hand-record.ts'
import { nameIn } from '../hand-results.ts'
import classes from './HandDetails.module.css'

export function HandSummary({ hand, playerId }: HandOf) {
  const { communityCards, secondBoard, winners, players } = hand
  // Undefined for a viewer who didn't play or whose cards are not in the record, which leaves out
  // the section.
  const myCards = players.find((player) => player.playerId === playerId)?.holeCards
  // A winner's amount is what he was paid, not his net gain; one added by withWinner stands here
  // with 0.
  return (
    <div className={classes.parts}>
      <section>
        <h3>БОРД</h3>
        {communityCards.length ? (
          <CardRow cards={communityCards} size="md" isApart />
        ) : (
          <p>Раздача закончилась до борда</p>
        )}
        <CardRow cards={secondBoard} size="md" isApart />
      </section>
      {myCards && (
        <section>
          <h3>МОИ КАРТЫ</h3>
          <CardRow cards={myCards} size="md" isApart />
        </section>
      )}
      {winners.length > 0 && (
        <section>
          <h3>ПОБЕДИТЕЛИ</h3>
          <RowList rows={winners}>
            {(winner) => (
              <Row
                key={winner.playerId}
                leading={<Trophy className={classes.trophy} size={20} aria-hidden />}
                title={nameIn(hand, winner.playerId)}
                caption={winner.handName}
                figure={<span className={classes.won}>+{formatNumber(winner.amount)}</span>}
              />
            )}
          </RowList>
        </section>
      )}
    </div>
  )
}
