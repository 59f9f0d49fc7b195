/*
 * Draws one day of hands as a header that folds, with the rows below it mounted only while it is
 * open. The header sums the gains of tournament and cash hands apart, so that chips and diamonds
 * get a figure each.
 */
import { UnstyledButton } from '@mantine/core'
import dayjs from 'dayjs'
import { ChevronDown } from 'lucide-react'
import { useState } from 'react'
import { RowList } from '@/ui/lists/RowList.tsx'
import { counted, isNear } from '@/ui/text/format.ts'
import { Gain } from './Gain.tsx'
import classes from './HandHistoryPanel.module.css'
import { HandHistoryRow } from './HandHistoryRow.tsx'
import { findSpan, type HandDay, partByMoney, sumGains } from './hand-results.ts'
import { HANDS } from './words.ts'

interface HandHistoryDayGroupProps extends HandDay {
  /** The newest day is open until somebody closes it. */
  isNewest: boolean
  onSelect: (id: string) => void
  onReplay: (id: string) => void
}

/**
 * Whole days since that date pick the word: 0 is today, 1 yesterday. Any other number finds
 * nothing in the array and falls through to the date.
 */
function nameDay(day: string) {
  const ago = dayjs().startOf('day').diff(day, 'day')
  return ['Сегодня', 'Вчера'][ago] ?? dayjs(day).format(isNear(day) ? 'dd, D MMMM' : 'dd, D MMMM YYYY')
}

/**
 * 59 stays in minutes, 135 becomes 2 hours and 15 minutes.
 */
const formatSpan = (minutes: number) =>
  minutes < 60 ? `${minutes} мин` : `${Math.floor(minutes / 60)}ч ${minutes % 60}м`

/** The hands of one day, with what they have brought together. */
export function HandHistoryDayGroup({ day, rows, isNewest, ...row }: HandHistoryDayGroupProps) {
  // Undefined until the first click, so `isNewest` decides till then; afterwards the choice holds
  // even when a newer day appears.
  const [isOpen, setIsOpen] = useState<boolean>()
  const isExpanded = isOpen ?? isNewest
  return (
    <section>
      <UnstyledButton
        className={classes.day}
        aria-expanded={isExpanded}
        onClick={() => setIsOpen(!isExpanded)}
      >
        <span>{nameDay(day)}</span>
        <span>
          {counted(rows.length, HANDS)}
          {rows.length > 1 && ` · ${formatSpan(findSpan(rows))}`}
        </span>
        <span className={classes.gains}>
          {partByMoney(rows).map(({ isTournament, rows }) => (
            <Gain key={`${isTournament}`} isTournament={isTournament} amount={sumGains(rows)} />
          ))}
        </span>
        <ChevronDown size={18} aria-hidden />
      </UnstyledButton>
      {isExpanded && (
        <div className={classes.rows}>
          <RowList rows={rows}>{(hand) => <HandHistoryRow key={hand.id} hand={hand} {...row} />}</RowList>
        </div>
      )}
    </section>
  )
}
