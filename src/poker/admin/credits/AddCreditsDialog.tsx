/*
 * Lets an admin give play credits to a single player, picking a usual sum or typing one. The
 * amount lives in one form object held by the dialog: the field inside `AmountForm` and the
 * `Choices` below it both read and write that object, so a picked sum shows up in the field at
 * once. Sending goes through `addPlayerCredits`, and the notice names the player and the sum.
 */
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import type { PokerPlayer } from '../players.ts'
import { AmountForm, useAmount } from './AmountForm.tsx'
import { addPlayerCredits, CREDITS_WORTH } from './actions.ts'

const PRESETS = [1000, 5000, 10_000, 50_000].map((value) => ({ value, label: formatNumber(value) }))

interface AddCreditsDialogProps {
  opened: boolean
  onClose: () => void
  /**
   * Undefined while no player is chosen; then neither the text nor the form is rendered.
   */
  player: PokerPlayer | undefined
}

export function AddCreditsDialog({ opened, onClose, player }: AddCreditsDialogProps) {
  // Called here and not inside the `player &&` branch, so the amount outlives the form when that
  // is taken away.
  const kept = useAmount(1000)
  return (
    <EditorDialog
      opened={opened}
      onClose={onClose}
      size="md"
      title="Добавить кредиты"
      text={player && `Игрок: ${player.name} (баланс: ${formatNumber(player.credits)}). ${CREDITS_WORTH}`}
    >
      {player && (
        <AmountForm
          kept={kept}
          label="Сумма кредитов"
          placeholder="1000"
          action="Добавить"
          failed="Ошибка при добавлении кредитов"
          send={(amount) => addPlayerCredits(player, amount)}
          done={(amount) => `Добавлено ${formatNumber(amount)} кредитов игроку ${player.name}`}
          onClose={onClose}
        >
          <Choices
            label="Частые суммы"
            options={PRESETS}
            value={kept.values.amount}
            onChange={(amount) => kept.setValues({ amount })}
          />
        </AmountForm>
      )}
    </EditorDialog>
  )
}
