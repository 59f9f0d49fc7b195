/*
 * Draws one poker action as a coloured label: readAction turns the raw word into a tone, which
 * decides the colour, the fixed text ALL-IN and whether the amount is added.
 */
import type { CSSProperties } from 'react'
import { formatNumber } from '@/ui/text/format.ts'
import { ACTION_COLOURS, costsChips, readAction } from '../../../table-kit/seat/actions.ts'
import classes from './TvActionBadge.module.css'

interface TvActionBadgeProps {
  action: string
  /**
   * Left out or 0, no number is shown.
   */
  amount?: number
}

/** What somebody has done, in the English words of broadcasts. */
export function TvActionBadge({ action, amount = 0 }: TvActionBadgeProps) {
  const { tone } = readAction(action)
  return (
    <span
      className={classes.action}
      data-dark={tone === 'bet' || tone === 'raise' || undefined}
      style={{ '--tone': ACTION_COLOURS[tone] } as CSSProperties}
    >
      {tone === 'all-in' ? 'ALL-IN' : action.toUpperCase()}
      {amount > 0 && costsChips(tone) && ` ${formatNumber(amount)}`}
    </span>
  )
}
