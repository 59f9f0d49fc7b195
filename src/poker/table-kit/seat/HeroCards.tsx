import { memo } from 'react'
import { PlayingCard } from '../playing-cards/PlayingCard.tsx'
import classes from './Cards.module.css'

interface HeroCardsProps {
  cards: readonly string[]
  isFolded: boolean
  handName?: string
  isWinner: boolean
  winningCardIndices?: readonly number[]
  useFourColor?: boolean
}

/** One's own cards. Folded ones lie face down and can be looked at again. */
export const HeroCards = memo(function HeroCards(props: HeroCardsProps) {
  const { cards, isFolded, handName, isWinner, winningCardIndices = [], useFourColor } = props
  const markOf = (index: number) => {
    if (!winningCardIndices.length) return undefined
    if (!winningCardIndices.includes(index)) return 'dimmed'
    return isWinner ? 'winning' : undefined
  }
  return (
    <span className={classes.hero} data-folded={isFolded || undefined} data-count={cards.length}>
      {cards.map((card, index) => (
        <span key={card} data-card>
          <PlayingCard card={card} size="hero" mark={markOf(index)} useFourColor={useFourColor} />
        </span>
      ))}
      {handName && (
        <b className={classes.name} data-winner={isWinner || undefined}>
          {handName}
        </b>
      )}
    </span>
  )
})
