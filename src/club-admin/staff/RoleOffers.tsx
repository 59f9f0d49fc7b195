/*
 * Lists the clubs that offer the signed-in person a role, with a card to accept or decline each.
 * Both answers are sent with the club's id, and declining goes through the same kind of write as
 * leaving a role.
 */
import { Button, Group, Stack } from '@mantine/core'
import { useAuth } from '@/core/session/session.tsx'
import { Card } from '@/ui/Card.tsx'
import { useAcceptRole, useLeaveRole } from './actions.ts'
import { useRoleOffers } from './queries.ts'
import { CLUB_ROLE_LABELS } from './roles.ts'

/** Clubs that want the person on their staff; nothing while there are none. */
export default function RoleOffers() {
  const { user } = useAuth()
  // Until the offers are loaded, or if there is no data, the list counts as empty and the
  // component shows nothing.
  const { data: offers = [] } = useRoleOffers(user?.id)
  const [accept, isAccepting] = useAcceptRole()
  const [decline, isDeclining] = useLeaveRole()
  // One pair of writes serves all cards, so while either is under way the buttons on every card
  // are blocked and two answers can't overlap.
  const isBusy = isAccepting || isDeclining
  // This return has to stay below the hooks, because React needs them called in the same order at
  // each render.
  if (!offers.length) return null
  return (
    <Stack gap="sm" mt="md">
      {offers.map(({ role, club }) => (
        <Card
          key={club.id}
          tone="accent"
          title={`Клуб «${club.name}» зовёт вас в команду`}
          caption={`Роль: ${CLUB_ROLE_LABELS[role]}. Она начнёт действовать, когда вы согласитесь.`}
        >
          <Group gap="sm">
            <Button loading={isAccepting} disabled={isBusy} onClick={() => accept(club.id)}>
              Согласиться
            </Button>
            <Button
              variant="default"
              loading={isDeclining}
              disabled={isBusy}
              onClick={() => decline(club.id)}
            >
              Отказаться
            </Button>
          </Group>
        </Card>
      ))}
    </Stack>
  )
}
