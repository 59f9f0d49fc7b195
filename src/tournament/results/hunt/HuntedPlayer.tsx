/*
 * Draws one bounty target as a row, with either its controls or its fixed price. While the hunt is
 * open, the price field goes through an instant form to changeBounty, and the bin button goes
 * through a confirmation to removeBountyTarget. Both writes match only a target that is still
 * active, so a row left on screen after the head was claimed can't alter the earned price.
 */
import { ActionIcon } from '@mantine/core'
import { Trash2 } from 'lucide-react'
import { useInstantForm } from '@/core/forms/use-instant-form.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import type { Entry } from '../../seating/queries.ts'
import { changeBounty, removeBountyTarget } from './actions.ts'
import classes from './HuntedPlayer.module.css'
import type { HuntTarget } from './queries.ts'

/**
 * Once isClosed is set, the input and the button give way to the price as plain text.
 */
interface HuntedPlayerProps {
  target: HuntTarget
  /**
   * Without an entry the avatar gets null and the caption still reads as in play, since only the
   * status 'eliminated' changes it.
   */
  entry: Entry | undefined
  name: string
  /** Its price has been taken back a moment ago. */
  hasLeft: boolean
  /** Nobody can earn the price any more. */
  isClosed: boolean
}

/** Somebody with a price on his head, which can be changed until it is earned. */
export function HuntedPlayer({ target, entry, name, isClosed, hasLeft }: HuntedPlayerProps) {
  const { id, bounty_rps } = target
  const form = useInstantForm({
    of: id,
    stored: { bounty_rps },
    validate: { bounty_rps: (points) => (points > 0 ? null : 'Больше нуля') },
    // A price of 0 or less fails the check above, so 1 is the lowest whole number accepted.
    submit: (_, typed) => changeBounty(id, typed.bounty_rps),
  })
  const [remove, isRemoving] = useWrite(() => removeBountyTarget(id), {
    done: ['Цель удалена', name],
    failed: `Не удалось удалить цель: ${name}`,
  })
  // Nothing is deleted until the dialog has been answered with yes.
  const ask = async () => {
    if (await confirm({ title: `Снять цель с игрока ${name}?`, action: 'Снять', danger: true })) remove()
  }
  return (
    <Row
      hasLeft={hasLeft}
      leading={<PlayerAvatar player={entry?.player ?? null} />}
      title={`${name} 🎯`}
      caption={entry?.status === 'eliminated' ? '💀 Выбит' : '🟢 В игре'}
      figure={isClosed && `${bounty_rps} RPS`}
      actions={
        !isClosed && (
          <>
            <WholeNumberInput
              className={classes.bounty}
              aria-label={`RPS очки за голову: ${name}`}
              suffix=" RPS"
              hideControls
              {...form.field('bounty_rps')}
            />
            <ActionIcon
              title="Удалить цель"
              aria-label={`Удалить цель: ${name}`}
              disabled={isRemoving}
              onClick={ask}
            >
              <Trash2 size={18} />
            </ActionIcon>
          </>
        )
      }
    />
  )
}
