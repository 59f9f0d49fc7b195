import classes from './WaitingCount.module.css'

interface WaitingCountProps {
  count: number | undefined
  /** On the corner of the icon before it, whose button is the place that it stands in. */
  isOnCorner?: boolean
}

/** How many wait for an answer behind a tab; nothing when nobody does. */
export const WaitingCount = ({ count, isOnCorner }: WaitingCountProps) =>
  count ? (
    <span className={classes.count} data-corner={isOnCorner || undefined}>
      {count}
    </span>
  ) : null
