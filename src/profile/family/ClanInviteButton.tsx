/*
 * Shows the head of a family one of three things on another player's page: buttons to withdraw or
 * resend a pending invitation, a disabled button with the reason, or a button to invite. The
 * choice follows from what useInvitable returns, and one busy flag covers whichever action runs.
 */
import { ActionIcon, Button, Group } from '@mantine/core'
import { RotateCw, UserPlus, X } from 'lucide-react'
import { useState } from 'react'
import { useInvitable } from '@/player/family/queries.ts'
import { useClanSystem } from '@/player/family/use-clan-system.ts'

/** On a player's page: the head of a family invites him, or takes the invitation back. Others see nothing. */
export function ClanInviteButton({ playerId }: { playerId: string }) {
  const { player, myClan, isHead, invitePlayer, cancelInvitation } = useClanSystem()
  const isOffered = isHead && player?.id !== playerId
  // Stands before the early return because hooks must run in the same order on every render.
  const { data } = useInvitable(playerId, isOffered ? (myClan?.id ?? '') : '')
  const [isBusy, setIsBusy] = useState(false)
  if (!isOffered || !data) return null

  const { invitation, obstacle } = data
  const run = async (work: () => Promise<unknown>) => {
    setIsBusy(true)
    await work()
    setIsBusy(false)
  }
  // Resending uses this as well: it invites again only if the cancellation resolves to something
  // truthy.
  const cancel = (id: string) => cancelInvitation(id, playerId)
  // Checked before the obstacle, so a pending invitation can be withdrawn even when there is one.
  if (invitation) {
    return (
      <Group gap={0} wrap="nowrap">
        <ActionIcon
          color="danger"
          aria-label="Отменить приглашение"
          title="Отменить приглашение"
          disabled={isBusy}
          onClick={() => run(() => cancel(invitation.id))}
        >
          <X size={20} />
        </ActionIcon>
        <ActionIcon
          aria-label="Отправить повторно"
          title="Отправить повторно"
          disabled={isBusy}
          onClick={() => run(async () => (await cancel(invitation.id)) && (await invitePlayer(playerId)))}
        >
          <RotateCw size={20} />
        </ActionIcon>
      </Group>
    )
  }
  // The label depends on the exact wording of the obstacle: if that text changes where it is made,
  // the label falls back to "Недоступно".
  if (obstacle) {
    return (
      <Button variant="default" leftSection={<X size={18} />} disabled title={obstacle}>
        {obstacle === 'Игрок уже состоит в клане' ? 'В клане' : 'Недоступно'}
      </Button>
    )
  }
  return (
    <Button
      variant="default"
      leftSection={<UserPlus size={18} />}
      loading={isBusy}
      onClick={() => run(() => invitePlayer(playerId))}
    >
      В семью
    </Button>
  )
}
