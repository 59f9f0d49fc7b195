import { ChevronRight } from 'lucide-react'
import type { ReactNode } from 'react'
import { PressArea, type Pressable } from '../surfaces/PressArea.tsx'
import classes from './Row.module.css'

interface RowProps extends Pressable {
  /** A picture, an icon or a place. */
  leading?: ReactNode
  title: ReactNode
  /** For the `aria-describedby` of buttons whose own words are the same in every row. */
  titleId?: string
  /** What else is to be known, in a quiet line below. */
  caption?: ReactNode
  /** The figure or badge that rows are compared by. */
  figure?: ReactNode
  /** Buttons; they keep working when the row itself can be pressed. */
  actions?: ReactNode
  /** They are long, and take a line of their own where the list is narrow. */
  hasLongActions?: boolean
  /** A row that a press selects has an arrow, too, which turns then. */
  hasArrow?: boolean
  /** A colour of the theme that its ground takes on. */
  tint?: 'live' | 'blue'
  /** It has just left the list: it fades, and nothing in it can be pressed any more. */
  hasLeft?: boolean
}

/** One line of a `RowList`. With `to` or `onClick` the whole row is pressed. */
export function Row(props: RowProps) {
  const {
    leading,
    title,
    titleId,
    caption,
    figure,
    actions,
    hasLongActions,
    hasArrow,
    tint,
    hasLeft,
    ...press
  } = props
  const isPressable = Boolean(press.to || press.onClick)
  return (
    <li
      className={classes.row}
      data-pressable={isPressable || undefined}
      data-selected={press.isSelected || undefined}
      data-left={hasLeft || undefined}
      data-tint={tint}
      inert={hasLeft}
    >
      {leading}
      <div className={classes.about}>
        <div id={titleId} className={classes.title}>
          <PressArea {...press}>{title}</PressArea>
        </div>
        {caption && <div className={classes.caption}>{caption}</div>}
      </div>
      {figure && <div className={classes.figure}>{figure}</div>}
      {actions && (
        <div className={classes.actions} data-long={hasLongActions}>
          {actions}
        </div>
      )}
      {isPressable && (hasArrow || press.isSelected === undefined) && (
        <ChevronRight className={classes.more} size={18} aria-hidden />
      )}
    </li>
  )
}
