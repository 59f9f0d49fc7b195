/*
 * Adds diamonds to one player's wallet or takes them from it. Player, count and reason are form
 * values, while the operation belongs to the parent and comes back through onOperation, so it
 * doesn't depend on what becomes of the form. Submitting joins both and passes them to
 * adjustDiamonds, and tellAdjustment words the result from the same player and count.
 */
import { Select, Textarea } from '@mantine/core'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PlayerPicker } from '../PlayerPicker.tsx'
import type { PokerPlayer } from '../players.ts'
import { adjustDiamonds, DIAMONDS, tellAdjustment } from './actions.ts'
import { OPERATIONS, type Operation } from './movements.ts'

interface PlayerOperationProps {
  /** The last one: the next is often of the same kind. */
  operation: Operation
  onOperation: (operation: Operation) => void
  onDone: () => void
}

/** Diamonds for one player, or from him, with a reason. */
export function PlayerOperation({ operation, onOperation, onDone }: PlayerOperationProps) {
  const form = useSubmitForm({
    stored: { player: undefined as PokerPlayer | undefined, count: 0, reason: '' },
    // The count goes in unsigned: adjustDiamonds sets the sign from the operation. The fallback
    // for the id is there for the type, as the form is blocked until a player is picked.
    submit: (_, { player, count, reason }) => adjustDiamonds(player?.id ?? '', operation, count, reason),
    // Without a player there is nothing to tell, and the expression gives undefined.
    done: (_, { player, count }) => player && tellAdjustment(player, operation, count),
    failed: 'Ошибка операции',
    isFleeting: true,
    reloads: DIAMONDS,
    onDone,
  })
  // Both decide whether the form is blocked: a count of 0 shows as an empty field and blocks it, 1
  // is the least that passes.
  const { player, count } = form.values
  return (
    <Card title="Операция с игроком">
      <SubmitForm form={form} action="Выполнить" isBlocked={!player || count < 1}>
        <FieldRow least="14rem">
          <PlayerPicker
            label="Игрок"
            placeholder="Выберите игрока"
            player={player}
            onPick={(player) => form.set({ player })}
            nameOf={({ name, diamonds }) => `${name} (${diamonds} 💎)`}
          />
          <Select
            label="Тип операции"
            allowDeselect={false}
            data={OPERATIONS}
            value={operation}
            onChange={(value) => value && onOperation(value)}
          />
          <WholeNumberInput
            label="Количество алмазов"
            placeholder="0"
            min={1}
            {...form.field('count')}
            value={count || ''}
          />
        </FieldRow>
        <Textarea
          label="Причина (опционально)"
          placeholder="Описание операции..."
          {...form.field('reason')}
        />
      </SubmitForm>
    </Card>
  )
}
