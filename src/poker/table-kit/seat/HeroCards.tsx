/*
 * Lays out the viewer's own cards with the name of his hand, or, once he has folded, with a FOLD
 * button instead of the name. Each card is compared with those of the best hand to choose its
 * mark.
 */
import { Eye } from 'lucide-react'
import { memo } from 'react'
import { PlayingCard } from '../playing-cards/PlayingCard.tsx'
import classes from './Cards.module.css'

interface HeroCardsProps {
  /**
   * Each card is its own React key, so no two may be equal.
   */
  cards: readonly string[]
  isFolded: boolean
  /** With the board. */
  handName?: string
  isWinner: boolean
  /** Those that make the hand, the board's among them. */
  bestCards?: readonly string[]
  useFourColor: boolean
}

/** One's own cards. Folded ones lie face down and can be looked at again. */
export const HeroCards = memo(function HeroCards(props: HeroCardsProps) {
  const { cards, isFolded, handName, isWinner, bestCards = [], useFourColor } = props
  // With only As of As and Kd in bestCards, a winner gets 'winning' and 'dimmed'; a loser's As
  // stays unmarked.
  const markOf = (card: string) => {
    // Without this, an empty list would dim every card.
    if (!bestCards.length) return undefined
    if (!bestCards.includes(card)) return 'dimmed'
    return isWinner ? 'winning' : undefined
  }
  return (
    <span
      className={classes.hero}
      data-folded={isFolded || undefined}
      data-many={cards.length > 2 || undefined}
    >
      {cards.map((card) => (
        <span key={card} data-lands>
          <PlayingCard card={card} size="hero" mark={markOf(card)} useFourColor={useFourColor} />
        </span>
      ))}
      {isFolded && (
        <button type="button" aria-label="Посмотреть сброшенные карты">
          <b>
            FOLD <Eye aria-hidden />
          </b>
        </button>
      )}
      {handName && !isFolded && (
        <b key={handName} className={classes.name} data-winner={isWinner || undefined}>
          {handName}
        </b>
      )}
    </span>
  )
})
