import { Button, Group, Stack, Text } from '@mantine/core'
import { useLacksEmail } from '@/core/session/lacks-email.ts'
import { useAuth } from '@/core/session/session.tsx'
import { AddEmail, EMAIL_FIRST } from '@/core/sign-in/forms/AddEmail.tsx'
import { hearClubs, useHeardClubs } from '@/player/clubs.ts'
import { useOwnPlayer } from '@/player/own-player.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { useAcceptRole, useLeaveRole, useRoleOffers } from './role-offers.ts'
import { CLUB_ROLE_LABELS } from './roles.ts'

interface RoleOffersProps {
  /** Only this club's, on its own pages. */
  clubId?: string
  /** He has asked to see them: those of clubs that he hasn't joined have names at once. */
  isAsked?: boolean
}

/** Clubs that want the person on their staff; nothing while there are none. */
export default function RoleOffers({ clubId, isAsked = Boolean(clubId) }: RoleOffersProps) {
  const { data: player } = useOwnPlayer()
  const { data = [] } = useRoleOffers()
  const offers = data.filter(({ club }) => !clubId || club.id === clubId)
  const { isHeard } = useHeardClubs((!isAsked && offers.length && player?.id) || '')
  const [accept, isAccepting] = useAcceptRole()
  const [decline, isDeclining] = useLeaveRole()
  const isBusy = isAccepting || isDeclining
  const lacksEmail = useLacksEmail()
  if (!offers.length) return null
  return (
    <Stack gap="sm" mt="md">
      {offers.map(({ role, club }) =>
        !isAsked && !isHeard(club.id) ? (
          <Card
            key={club.id}
            tone="accent"
            title="Клуб зовёт вас в команду"
            actions={<Button onClick={() => hearClubs([club.id])}>Посмотреть</Button>}
          />
        ) : (
          <Card
            key={club.id}
            tone="accent"
            title={`Клуб «${club.name}» зовёт вас в команду`}
            caption={`Роль: ${CLUB_ROLE_LABELS[role]}. ${
              lacksEmail(club.id)
                ? `${EMAIL_FIRST.title}, чтобы согласиться.`
                : 'Она начнёт действовать, когда вы согласитесь. Клуб увидит ваши контакты.'
            }`}
          >
            {lacksEmail(club.id) && <AddEmail />}
            <Group gap="sm">
              {!lacksEmail(club.id) && (
                <Button loading={isAccepting} disabled={isBusy} onClick={() => accept(club.id)}>
                  Согласиться
                </Button>
              )}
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
        ),
      )}
    </Stack>
  )
}

/** For whoever came for his club's panel and sees none: clubs only know him by an address that he has confirmed. */
export function UnconfirmedAddress() {
  const { user } = useAuth()
  if (!user?.email || user.email_confirmed_at) return null
  return (
    <Text c="dimmed">
      Ждёте приглашения в команду клуба? Откройте ссылку из письма, отправленного на {user.email}: клуб узнаёт
      только подтверждённый адрес.
    </Text>
  )
}
