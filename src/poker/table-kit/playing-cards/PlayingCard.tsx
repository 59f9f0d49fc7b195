import { type CSSProperties, memo } from 'react'
import type { CardBack } from '../themes.ts'
import { nameCard, readCard } from './card-face.ts'
import classes from './PlayingCard.module.css'

interface PlayingCardProps {
  /** A code such as `Th`; whatever is no card lies face down. */
  card?: string | null
  faceDown?: boolean
  size?: 'xs' | 'showdown' | 'board' | 'hero'
  /** Part of the hand that won, or left over beside it. */
  mark?: 'winning' | 'dimmed'
  useFourColor?: boolean
  /** Backs without one are the dark ones of the table's own deck. */
  back?: Pick<CardBack, 'accentColor' | 'pattern'>
}

/**
 * A card, made of text and shapes. It is as large as `--u` says, which is a pixel outside a drawn table; what is on it
 * grows with it, and a small one has one large index in place of two.
 */
export const PlayingCard = memo(function PlayingCard(props: PlayingCardProps) {
  const { card, faceDown = false, size = 'xs', mark, useFourColor = false, back } = props
  const face = faceDown ? undefined : readCard(card)
  if (!face)
    return (
      <span
        className={classes.card}
        data-size={size}
        data-back={back ? back.pattern : 'dark'}
        style={back && ({ '--back': back.accentColor } as CSSProperties)}
        role="img"
        aria-label="Закрытая карта"
      />
    )
  // These are dealt face down and turned over on the table.
  const isLarge = size === 'board' || size === 'hero'
  return (
    <span
      className={isLarge ? `${classes.card} ${classes.large}` : classes.card}
      data-size={size}
      data-suit={face.suit}
      data-turns={isLarge || undefined}
      data-four={useFourColor || undefined}
      data-mark={mark}
      role="img"
      aria-label={nameCard(face)}
    >
      <span className={classes.index}>{face.rank}</span>
      {isLarge && (
        <>
          <span className={`${classes.index} ${classes.corner}`}>{face.rank}</span>
          <span className={classes.cover} data-cover />
        </>
      )}
    </span>
  )
})
