import { PlayingCard } from '../table-kit/playing-cards/PlayingCard.tsx'
import classes from './CardRow.module.css'

interface CardRowProps {
  cards?: readonly string[]
  size?: 'xs' | 'sm' | 'md'
  /** Side by side; otherwise each lies a little upon the last. */
  isApart?: boolean
}

/** Cards among words, in the deck of four colours. */
export const CardRow = ({ cards = [], size = 'sm', isApart }: CardRowProps) =>
  cards.length > 0 && (
    <span className={classes.cards} data-size={size} data-apart={isApart || undefined}>
      {cards.map((card) => (
        <PlayingCard key={card} card={card} size={size === 'md' ? 'showdown' : 'xs'} useFourColor />
      ))}
    </span>
  )
