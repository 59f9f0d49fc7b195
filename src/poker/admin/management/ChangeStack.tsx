/*
 * Form that adds to, takes from or sets the chips of one player, and shows the resulting stack
 * while the amount is typed. The amount lives in the form, but the operation belongs to the parent
 * and changes through onOperation. Submitting books the change in the backend, which answers
 * whether it has to wait for the end of the hand.
 */
import { Input, SegmentedControl, Text } from '@mantine/core'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { bookOnce } from '@/core/writing/book-once.ts'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { CHIPS, counted, formatNumber } from '@/ui/text/format.ts'
import type { OnlineEntry } from '../../tournaments/queries.ts'

const OPERATIONS = [
  { value: 'add', label: 'Добавить' },
  { value: 'remove', label: 'Убавить' },
  { value: 'set', label: 'Установить' },
] as const

export type Operation = (typeof OPERATIONS)[number]['value']

/**
 * A stack never drops below zero by removal: from 1,000 chips, removing 1,500 gives 0 and adding
 * 500 gives 1,500, while setting 500 gives 500 whatever was there before.
 */
const apply = (operation: Operation, chips: number, amount: number) =>
  operation === 'set' ? amount : Math.max(0, operation === 'add' ? chips + amount : chips - amount)

interface ChangeStackProps {
  player: OnlineEntry
  operation: Operation
  onOperation: (operation: Operation) => void
  onClose: () => void
}

/** Gives somebody chips, or takes them. */
export function ChangeStack({ player: entry, operation, onOperation, onClose }: ChangeStackProps) {
  const { name } = entry.player
  const form = useSubmitForm({
    of: entry.player_id,
    stored: { amount: 0 },
    submit: async (_, { amount }) => {
      const { is_waiting } = await bookOnce('change_online_stack', {
        p_tournament_id: entry.tournament_id,
        p_player_id: entry.player_id,
        p_operation: operation,
        p_amount: amount,
      })
      // The answer only tells whether the change waits. The new stack in the message is the sum
      // worked out here from the entry on screen.
      return is_waiting
        ? `Стек ${name} изменится после раздачи`
        : `Стек ${name} обновлён: ${counted(apply(operation, entry.chips, amount), CHIPS)}`
    },
    done: (text) => text,
    failed: 'Ошибка изменения стека',
    isFleeting: true,
    onDone: onClose,
  })
  // The same sum as in the message. With the starting amount of 0, 'set' gives 0 and the warning
  // about dropping out shows at once.
  const next = apply(operation, entry.chips, form.values.amount)
  return (
    <SubmitForm form={form} action="Применить" onCancel={onClose}>
      <Input.Wrapper label="Операция" labelElement="div">
        <SegmentedControl
          aria-label="Операция"
          fullWidth
          data={[...OPERATIONS]}
          value={operation}
          onChange={onOperation}
        />
      </Input.Wrapper>
      <WholeNumberInput label="Количество" min={0} data-autofocus {...form.field('amount')} />
      <Text>
        Новый стек: <b className="figures">{formatNumber(next)}</b>
        {!next && ' — без фишек игрок выбывает'}
      </Text>
    </SubmitForm>
  )
}
