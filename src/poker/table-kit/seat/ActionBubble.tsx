/*
 * Shows a player's latest action as a short label, with the amount where the action costs chips.
 * When the action is cleared, the last words stay in the element and only data-shown changes, so
 * there is still something to fade out.
 */
import { type CSSProperties, memo, useState } from 'react'
import { formatNumber } from '@/ui/text/format.ts'
import { formatCompactChips } from '../amounts.ts'
import classes from './ActionBubble.module.css'
import { ACTION_COLOURS, costsChips, readAction } from './actions.ts'

interface ActionBubbleProps {
  action: string | undefined
  amount: number
}

const MILLION = 1_000_000

/** What a player has just done. It fades away with its last words. */
export const ActionBubble = memo(function ActionBubble({ action, amount }: ActionBubbleProps) {
  const [last, setLast] = useState({ action, amount })
  // Setting state during rendering makes React render again at once with the new values, and the
  // comparison keeps that from looping. A cleared action skips it.
  if (action && (last.action !== action || last.amount !== amount)) setLast({ action, amount })
  if (!last.action) return null
  const { label, tone } = readAction(last.action)
  return (
    <span
      className={classes.bubble}
      data-shown={Boolean(action)}
      data-dark={tone === 'bet' || tone === 'raise' || undefined}
      style={{ '--tone': ACTION_COLOURS[tone] } as CSSProperties}
      aria-hidden={!action}
    >
      {label}
      {last.amount > 0 &&
        costsChips(tone) &&
        ` ${last.amount < MILLION ? formatNumber(last.amount) : formatCompactChips(last.amount)}`}
    </span>
  )
})
