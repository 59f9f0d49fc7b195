import { Eye } from 'lucide-react'
import { memo } from 'react'
import { PlayingCard } from '../playing-cards/PlayingCard.tsx'
import classes from './Cards.module.css'

interface HeroCardsProps {
  cards: readonly string[]
  isFolded: boolean
  /** With the board. */
  handName?: string
  isWinner: boolean
  winningCardIndices?: readonly number[]
  useFourColor: boolean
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
    <span
      className={classes.hero}
      data-folded={isFolded || undefined}
      data-many={cards.length > 2 || undefined}
    >
      {cards.map((card, index) => (
        <span key={card} data-lands>
          <PlayingCard card={card} size="hero" mark={markOf(index)} useFourColor={useFourColor} />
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
