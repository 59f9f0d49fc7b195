/*
 * Draws a bell with the number of waiting invitations and a popover in which they are answered.
 * One `system` object supplies the count, the news and the list, so all three speak of the same
 * invitations. Without a player there is no bell.
 */
import { ActionIcon, Button, Indicator, Popover, ScrollArea, Text } from '@mantine/core'
import { Bell } from 'lucide-react'
import { useState } from 'react'
import { Link } from 'react-router'
import { CLAN_EMBLEMS } from './family.ts'
import { InvitationList } from './InvitationList.tsx'
import { useClanSystem } from './use-clan-system.ts'
import { useInvitationNews } from './use-invitation-news.ts'

/** Shows and answers invitations into families, on every page. `profile` is the address of the player's own family. */
export function ClanInvitationsBell({ profile = '/profile?tab=clan' }: { profile?: string }) {
  const system = useClanSystem()
  // The popover is controlled from here: the bell toggles it, `onChange` follows Mantine's own
  // closing, and the link to the profile closes it because the bell may stay on the page that
  // opens.
  const [isOpen, setIsOpen] = useState(false)
  // Zero hides the badge, shortens the spoken label and puts a line of text in place of the list.
  const count = system.pendingInvitations.length
  // Has to stand above the early return: a hook that is skipped in some renders breaks React's
  // order.
  useInvitationNews(system.pendingInvitations, profile)
  if (!system.player) return null
  return (
    <Popover opened={isOpen} onChange={setIsOpen} position="bottom-end" width="min(22rem, 94vw)" shadow="md">
      <Indicator label={count} disabled={!count} color="danger" size={18} offset={8} processing>
        <Popover.Target>
          <ActionIcon
            aria-label={count ? `Приглашения в семью: ${count}` : 'Приглашения в семью'}
            onClick={() => setIsOpen(!isOpen)}
          >
            <Bell size={20} />
          </ActionIcon>
        </Popover.Target>
      </Indicator>
      <Popover.Dropdown>
        <Text fw={700} mb="sm">
          Приглашения в семью
        </Text>
        {count ? (
          <>
            <ScrollArea.Autosize mah={300}>
              <InvitationList
                system={system}
                leading={({ emblem_id }) => <span aria-hidden>{CLAN_EMBLEMS[emblem_id] ?? '🏠'}</span>}
                caption={() => 'Приглашение в клан'}
              />
            </ScrollArea.Autosize>
            <Button
              component={Link}
              to={profile}
              variant="subtle"
              fullWidth
              mt="sm"
              onClick={() => setIsOpen(false)}
            >
              Открыть в профиле
            </Button>
          </>
        ) : (
          <Text c="dimmed">Нет новых приглашений</Text>
        )}
      </Popover.Dropdown>
    </Popover>
  )
}
