/*
 * Asks how many diamonds to add to or take from one player's wallet and sends it with
 * `adjustDiamonds`. The `operation` inside `Adjustment` decides the title, the button, the reason
 * that is stored and the notice, so one dialog serves both directions. The dialog only frames the
 * form; the count and the sending belong to `AdjustmentForm`.
 */
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import type { PokerPlayer } from '../players.ts'
import { adjustDiamonds, DIAMONDS, tellAdjustment } from './actions.ts'

export interface Adjustment {
  player: PokerPlayer
  /**
   * The direction is told by this word alone: the count in the form is positive for both.
   */
  operation: 'admin_add' | 'admin_remove'
}

interface AdjustmentDialogProps {
  adjustment: Adjustment | undefined
  opened: boolean
  onClose: () => void
}

/** How many diamonds somebody gets or loses. */
export function AdjustmentDialog({ adjustment, opened, onClose }: AdjustmentDialogProps) {
  // Nothing has been chosen yet. The form's hooks sit in a component of their own, since React
  // forbids calling them after an early return like this one.
  if (!adjustment) return null
  const { player, operation } = adjustment
  return (
    <EditorDialog
      opened={opened}
      onClose={onClose}
      size="sm"
      title={
        operation === 'admin_add'
          ? 'Сколько алмазов начислить?'
          : `Сколько алмазов списать? (максимум: ${formatNumber(player.diamonds)})`
      }
      text={player.name}
    >
      <AdjustmentForm adjustment={adjustment} onClose={onClose} />
    </EditorDialog>
  )
}

function AdjustmentForm({ adjustment, onClose }: { adjustment: Adjustment; onClose: () => void }) {
  const { player, operation } = adjustment
  const isAdding = operation === 'admin_add'
  const form = useSubmitForm({
    of: player.id,
    stored: { count: 0 },
    // Sends the count unsigned, with the operation beside it and a fixed reason for each
    // direction.
    submit: (_, { count }) =>
      adjustDiamonds(
        player.id,
        operation,
        count,
        isAdding ? 'Начисление администратором' : 'Списание администратором',
      ),
    done: (_, { count }) => tellAdjustment(player, operation, count),
    failed: 'Ошибка операции',
    isFleeting: true,
    reloads: DIAMONDS,
    onDone: onClose,
  })
  // Starts at 0, which the field shows as empty so that the placeholder appears. The button stays
  // blocked below 1.
  const { count } = form.values
  return (
    <SubmitForm
      form={form}
      action={isAdding ? 'Начислить' : 'Списать'}
      onCancel={onClose}
      isBlocked={count < 1}
    >
      <WholeNumberInput
        label="Количество алмазов"
        placeholder="0"
        min={1}
        data-autofocus
        {...form.field('count')}
        value={count || ''}
      />
    </SubmitForm>
  )
}
