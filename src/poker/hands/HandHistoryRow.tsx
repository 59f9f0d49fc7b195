/*
 * Draws one hand as a line of the list, with the player's cards on one side and the board and
 * outcome on the other. The result decides which parts appear: a cancelled hand has neither a pot
 * nor a replay button. Clicking the line calls onSelect and the play button calls onReplay, both
 * with the hand's id rather than its number.
 */
import { ActionIcon } from '@mantine/core'
import { Play } from 'lucide-react'
import { Row } from '@/ui/lists/Row.tsx'
import { formatNumber, formatTime } from '@/ui/text/format.ts'
import { CardRow } from './CardRow.tsx'
import { Gain } from './Gain.tsx'
import classes from './HandHistoryPanel.module.css'
import type { HandResultRow } from './hand-results.ts'

interface HandHistoryRowProps {
  hand: HandResultRow
  onSelect: (id: string) => void
  onReplay: (id: string) => void
}

export function HandHistoryRow({ hand, onSelect, onReplay }: HandHistoryRowProps) {
  // myCards is empty where the player or his cards are not known, and the label before them is
  // then left out.
  const { id, handNumber, timestamp, communityCards, myCards, result, gain, pot, playerCount } = hand
  const { tableName, isTournament } = hand
  // A won or lost hand shows its gain even at 0, a folded one only if it cost something: folding a
  // blind of 50 shows "Фолд" and -50, folding for free shows the word alone.
  return (
    <Row
      leading={
        <>
          {myCards.length > 0 && <small className={`${classes.wide} ${classes.quiet}`}>Мои:</small>}
          <CardRow cards={myCards} isApart />
        </>
      }
      title={`#${handNumber}`}
      caption={
        <>
          <span>{formatTime(timestamp)}</span>
          {result !== 'void' && <span>банк {formatNumber(pot)}</span>}
          <span className={classes.wide}>игроков: {playerCount}</span>
          {tableName && <span>{tableName}</span>}
        </>
      }
      figure={
        <span className={classes.result}>
          <span className={classes.wide}>
            <CardRow cards={communityCards} size="xs" />
          </span>
          {result === 'void' && <small>Отменена</small>}
          {result === 'folded' && <small>Фолд</small>}
          {(result === 'won' || result === 'lost' || gain !== 0) && (
            <Gain amount={gain} isTournament={isTournament} />
          )}
        </span>
      }
      actions={
        result !== 'void' && (
          <ActionIcon aria-label={`Воспроизвести раздачу ${handNumber}`} onClick={() => onReplay(id)}>
            <Play size={18} aria-hidden />
          </ActionIcon>
        )
      }
      onClick={() => onSelect(id)}
    />
  )
}
