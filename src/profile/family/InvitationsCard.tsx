/*
 * Tells the player how many clan invitations are waiting and opens the list of them in a dialog.
 * The count and the list both draw on the one `system`, and accepting an invitation closes the
 * dialog.
 */
import { Button } from '@mantine/core'
import { ClanEmblem } from '@/player/family/ClanEmblem.tsx'
import { InvitationList } from '@/player/family/InvitationList.tsx'
import type { ClanSystem } from '@/player/family/use-clan-system.ts'
import { INVITATIONS } from '@/player/family/use-invitation-news.ts'
import { formatRps } from '@/tournament/record/money.ts'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { useDialog } from '@/ui/dialogs/use-dialog.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted } from '@/ui/text/format.ts'

/**
 * There is no branch for an empty list: with no pending invitations the card is still drawn, with
 * a count of 0, so whoever renders it decides whether it belongs on the page.
 */
export function InvitationsCard({ system }: { system: ClanSystem }) {
  const dialog = useDialog('invitations')
  return (
    <Card
      tone="accent"
      title="Приглашения в кланы"
      caption={counted(system.pendingInvitations.length, INVITATIONS)}
      actions={<Button onClick={() => dialog.open()}>Просмотреть</Button>}
    >
      <Modal opened={dialog.isOpen} onClose={dialog.close} title="Приглашения">
        <InvitationList
          system={system}
          leading={({ emblem_id, seal_id }) => (
            <ClanEmblem emblemId={emblem_id} sealId={seal_id} size="sm" showName={false} />
          )}
          caption={({ total_rating }) => `Рейтинг: ${formatRps(total_rating)}`}
          onAccepted={dialog.close}
        />
      </Modal>
    </Card>
  )
}
