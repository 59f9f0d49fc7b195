import { memo } from 'react'
import { PlayingCard } from '../playing-cards/PlayingCard.tsx'
import type { CardBack } from '../themes.ts'
import classes from './Cards.module.css'

interface HoleCardsProps {
  /** How many there are. */
  count: number
  /** Whether the player holds cards now. The elements stay in the page, so that dealing only has to move them. */
  isHeld: boolean
  /** At a showdown, when they are known. */
  openCards?: readonly string[]
  handName?: string
  isWinner: boolean
  /** Those that make the hand, the board's among them. */
  bestCards?: readonly string[]
  back?: CardBack
  useFourColor?: boolean
}

const FAN_STEP: Record<number, number> = { 2: 12, 3: 10, 4: 8 }
const HIDDEN = ['??', '??', '??', '??']

/** An opponent's cards: a fan of backs, or side by side once they are open. */
export const HoleCards = memo(function HoleCards(props: HoleCardsProps) {
  const { isHeld, openCards, handName, isWinner, bestCards = [], back, useFourColor } = props
  const count = Math.min(4, Math.max(2, props.count))
  const isOpen = openCards !== undefined
  const shown = openCards ?? HIDDEN.slice(0, count)
  const markOf = (card: string) => {
    if (!isOpen || !bestCards.length) return undefined
    if (!bestCards.includes(card)) return 'dimmed'
    return isWinner ? 'winning' : undefined
  }
  const turnOf = (index: number) => (index - (count - 1) / 2) * (FAN_STEP[count] ?? 0)
  return (
    <span className={classes.hole} data-open={isOpen || undefined} hidden={!isHeld} aria-hidden={!isOpen}>
      {shown.map((card, index) => (
        // This wrapper is moved, not the card: a card has so many styles that moving it takes five times as long.
        <span
          // biome-ignore lint/suspicious/noArrayIndexKey: hidden cards differ by nothing else
          key={index}
          data-lands
          style={isOpen ? undefined : { rotate: `${turnOf(index)}deg` }}
        >
          <PlayingCard
            card={card}
            size={isOpen ? 'showdown' : 'xs'}
            mark={markOf(card)}
            back={back}
            useFourColor={useFourColor}
          />
        </span>
      ))}
      {isOpen && handName && <b className={classes.name}>{handName}</b>}
    </span>
  )
})
