/*
 * Books the same bonus for all players after a confirmation. The count lives in local state and
 * passes through ask: a check for zero, the confirmation, grantMassDiamondBonus, then a message
 * built from the granted and refused figures. The panel is handed back with onDone only after an
 * answer arrived and nobody is typing.
 */
import { Button, Group } from '@mantine/core'
import { useState } from 'react'
import { useWrite } from '@/core/writing/use-write.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { isTyping } from '@/ui/dialogs/hands.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatKnown, formatNumber } from '@/ui/text/format.ts'
import { DIAMONDS, grantMassDiamondBonus } from './actions.ts'

interface MassBonusProps {
  /** How many get it: guests don't. Unknown until it was read. */
  players: number | null | undefined
  onDone: () => void
}

/** The same number of diamonds for everybody. */
export function MassBonus({ players, onDone }: MassBonusProps) {
  const [count, setCount] = useState(0)
  const [grant, isGranting] = useWrite(grantMassDiamondBonus, {
    failed: 'Ошибка операции',
    reloads: DIAMONDS,
  })
  const ask = async () => {
    // Zero stands for an empty field, which shows '' instead of 0.
    if (!count) return toast.error('Укажите сумму')
    const isSure = await confirm({
      title: `Начислить ${formatNumber(count)} алмазов всем ${formatNumber(players)} игрокам?`,
      text: 'Отменить это нельзя.',
      action: 'Начислить',
      danger: true,
    })
    // A declined confirmation gives false without calling grant, so it ends at the same return as
    // a write that brought no answer.
    const answer = isSure && (await grant(count))
    if (!answer) return
    const { granted, refused } = answer
    // None granted is an error, even if none were refused; 90 granted and 10 refused is a warning;
    // 100 and 0 a success.
    const tell = !granted ? toast.error : refused ? toast.warning : toast.success
    tell(`Начислено: ${granted}, ошибок: ${refused}`)
    // He may be writing the next operation beside it by now.
    if (!isTyping()) onDone()
  }
  return (
    <Card
      title="Массовые операции"
      caption={`Начислить бонус всем игрокам (${formatKnown(players)} чел.), кроме гостей без email`}
    >
      <Group align="start">
        <WholeNumberInput
          aria-label="Количество алмазов"
          placeholder="Количество алмазов"
          min={1}
          value={count || ''}
          onChange={setCount}
        />
        <Button variant="default" loading={isGranting} disabled={!players} onClick={ask}>
          Начислить
        </Button>
      </Group>
    </Card>
  )
}
