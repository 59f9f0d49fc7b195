/*
 * Gives the same sum of credits to every player after a confirmation. The number of players comes
 * from the player list and feeds the dialog's text, the question and the total, which is
 * multiplied anew as the amount changes: 5000 for 12 players shows 60 000. The closing notice
 * instead uses the count that `creditAllPlayers` answers with.
 */
import { Text } from '@mantine/core'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { counted, formatNumber } from '@/ui/text/format.ts'
import { usePokerPlayers } from '../players.ts'
import { AmountForm, useAmount } from './AmountForm.tsx'
import { CREDITS_WORTH, creditAllPlayers } from './actions.ts'

/**
 * Forms for one, a few and many; in this case the last two are the same word.
 */
const RECIPIENTS = ['игроку', 'игрокам', 'игрокам'] as const

interface MassCreditDialogProps {
  opened: boolean
  onClose: () => void
}

export default function MassCreditDialog({ opened, onClose }: MassCreditDialogProps) {
  const kept = useAmount(5000)
  const { data: [first] = [] } = usePokerPlayers({})
  // Zero until the list has loaded, and also when it is empty, so the total reads 0 then.
  const players = first?.found ?? 0
  return (
    <EditorDialog
      opened={opened}
      onClose={onClose}
      size="md"
      title="Массовое начисление кредитов"
      text={`Начислить кредиты всем ${counted(players, RECIPIENTS)}. ${CREDITS_WORTH}`}
    >
      <AmountForm
        kept={kept}
        label="Сумма на каждого игрока"
        placeholder="5000"
        action="Начислить всем"
        failed="Ошибка при добавлении кредитов"
        ask={(amount) =>
          confirm({
            title: `Начислить ${formatNumber(amount)} кредитов всем ${counted(players, RECIPIENTS)}?`,
            text: 'Отменить это нельзя.',
            action: 'Начислить',
            danger: true,
          })
        }
        send={creditAllPlayers}
        done={(amount, changed) =>
          `Начислено ${formatNumber(amount)} кредитов ${counted(changed, RECIPIENTS)}`
        }
        onClose={onClose}
      >
        <Text>
          Общая сумма: <b>{formatNumber(kept.values.amount * players)} кредитов</b>
        </Text>
      </AmountForm>
    </EditorDialog>
  )
}
