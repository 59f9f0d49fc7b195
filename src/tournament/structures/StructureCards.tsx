/*
 * Lays out structures as a grid of selectable cards and reports choices and deletions to the
 * parent, which holds the selection. The footer gives the size of the structure, then an action
 * button if "action" is set. The delete button needs two things: an onRemove handler and a card
 * marked isOwn.
 */
import { ActionIcon, Badge, Button, SimpleGrid } from '@mantine/core'
import { Trash2 } from 'lucide-react'
import { Card } from '@/ui/surfaces/Card.tsx'
import { describeSize } from './levels/level-texts.ts'
import type { StructureCard } from './structure-cards.ts'

interface StructureCardsProps {
  cards: StructureCard[]
  /**
   * Compared with the key of a card to mark it as selected. A list where choosing acts at once, as
   * in StructureField, leaves it out.
   */
  chosenKey?: string
  /**
   * Gets the whole card, levels included, so the parent need not look the structure up by its key.
   */
  onChoose: (card: StructureCard) => void
  /** Offered on the cards that can be deleted. */
  onRemove?: (card: StructureCard) => void
  /** Where choosing is all there is to do, a button says what it does. */
  action?: string
}

/** Whole structures to choose from. */
export const StructureCards = ({ cards, chosenKey, onChoose, onRemove, action }: StructureCardsProps) => (
  <SimpleGrid minColWidth="15rem" spacing="sm">
    {cards.map((card) => (
      <Card
        key={card.key}
        title={card.name}
        caption={card.description}
        level={4}
        isSelected={card.key === chosenKey}
        onClick={() => onChoose(card)}
        actions={card.badge && <Badge variant="default">{card.badge}</Badge>}
        footer={
          <>
            {describeSize(card.levels)}
            {action && (
              <Button
                ml="auto"
                size="sm"
                variant="default"
                aria-label={`${action}: ${card.name}`}
                onClick={() => onChoose(card)}
              >
                {action}
              </Button>
            )}
            {onRemove && card.isOwn && (
              <ActionIcon
                ml="auto"
                aria-label={`Удалить шаблон «${card.name}»`}
                onClick={() => onRemove(card)}
              >
                <Trash2 size={18} />
              </ActionIcon>
            )}
          </>
        }
      />
    ))}
  </SimpleGrid>
)
