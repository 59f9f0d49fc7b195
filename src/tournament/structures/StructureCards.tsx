import { ActionIcon, Badge, UnstyledButton } from '@mantine/core'
import { Check, Trash2 } from 'lucide-react'
import classes from './StructureCards.module.css'
import type { StructureCard } from './structure-choice.ts'
import { describeSize } from './templates.ts'

interface StructureCardsProps {
  cards: StructureCard[]
  chosenKey?: string
  onChoose: (card: StructureCard) => void
  /** Offered on the cards that can be deleted. */
  onRemove?: (card: StructureCard) => void
}

/** Whole structures to choose from. */
export function StructureCards({ cards, chosenKey, onChoose, onRemove }: StructureCardsProps) {
  return (
    <ul className={classes.cards}>
      {cards.map((card) => {
        return (
          <li key={card.key} className={classes.card} data-chosen={card.key === chosenKey || undefined}>
            <UnstyledButton
              className={classes.choose}
              aria-pressed={card.key === chosenKey}
              onClick={() => onChoose(card)}
            >
              {card.name}
            </UnstyledButton>
            <Badge variant="default">{card.badge}</Badge>
            {card.key === chosenKey && <Check className={classes.check} size={18} aria-hidden />}
            {card.description && <p>{card.description}</p>}
            <p className="figures">{describeSize(card.levels)}</p>
            {onRemove && card.isOwn && (
              <ActionIcon
                className={classes.remove}
                aria-label={`Удалить шаблон «${card.name}»`}
                onClick={() => onRemove(card)}
              >
                <Trash2 size={18} />
              </ActionIcon>
            )}
          </li>
        )
      })}
    </ul>
  )
}
