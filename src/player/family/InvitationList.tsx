/*
 * Lists the pending invitations with a button to accept and one to decline each. The caller
 * chooses what stands before a family's name and below it, while the answers go through the
 * `system` that also holds the list.
 */
import { Button, Group, Text } from '@mantine/core'
import { type ReactNode, useState } from 'react'
import { Row } from '@/ui/lists/Row.tsx'
import { StillRowList } from '@/ui/lists/StillRowList.tsx'
import type { ClanInvitation } from './queries.ts'
import type { ClanSystem } from './use-clan-system.ts'

interface InvitationListProps {
  system: ClanSystem
  leading: (clan: ClanInvitation['clan']) => ReactNode
  caption: (clan: ClanInvitation['clan']) => string
  /**
   * Called only when accepting has succeeded, never after a refusal to join.
   */
  onAccepted?: () => void
}

/** Families that would have the player, each with his answer. */
export const InvitationList = ({ system, leading, caption, onAccepted }: InvitationListProps) => (
  <>
    <Text size="sm" c="dimmed">
      Клан, в который вы вступите, увидит ваши контакты.
    </Text>
    <StillRowList rows={system.pendingInvitations}>
      {(invitation, hasLeft) => (
        <Row
          key={invitation.id}
          hasLeft={hasLeft}
          leading={leading(invitation.clan)}
          title={invitation.clan.name}
          caption={caption(invitation.clan)}
          actions={<Answers invitation={invitation} system={system} onAccepted={onAccepted} />}
          hasLongActions
        />
      )}
    </StillRowList>
  </>
)

interface AnswersProps extends Pick<InvitationListProps, 'system' | 'onAccepted'> {
  invitation: ClanInvitation
}

/**
 * Each row has its own state, so an answer under way in one leaves the buttons of the others
 * usable.
 */
function Answers({ invitation, system, onAccepted }: AnswersProps) {
  // Undefined while no answer is under way. Either value disables both buttons, so a second answer
  // can't cross the first, and picks which one shows the spinner.
  const [given, setGiven] = useState<'accepted' | 'declined'>()
  const accept = async () => {
    setGiven('accepted')
    if (await system.acceptInvitation(invitation)) onAccepted?.()
    // Frees the buttons again, for a row that is still there when accepting did not succeed.
    setGiven(undefined)
  }
  const decline = async () => {
    setGiven('declined')
    await system.declineInvitation(invitation)
    setGiven(undefined)
  }
  return (
    <Group gap="sm" wrap="nowrap">
      <Button variant="default" disabled={Boolean(given)} loading={given === 'declined'} onClick={decline}>
        Отклонить
      </Button>
      <Button disabled={Boolean(given)} loading={given === 'accepted'} onClick={accept}>
        Принять
      </Button>
    </Group>
  )
}
