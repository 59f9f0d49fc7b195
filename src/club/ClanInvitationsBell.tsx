/*
 * Puts a bell with a counter in the header and opens a popover where family invitations and staff
 * offers are answered. The family side comes from one useClanSystem object, shared with the news
 * hook and the invitation list; the offers are counted here, while RoleOffers reads and answers
 * them itself. The open state lives here so that following the link to the profile can close the
 * popover.
 */
import { ActionIcon, Button, Indicator, ScrollArea, Text } from '@mantine/core'
import { Bell } from 'lucide-react'
import { useState } from 'react'
import { Link } from 'react-router'
import { CLAN_EMBLEMS } from '@/player/family/family.ts'
import { InvitationList } from '@/player/family/InvitationList.tsx'
import { useClanSystem } from '@/player/family/use-clan-system.ts'
import { useInvitationNews } from '@/player/family/use-invitation-news.ts'
import { Popover } from '@/ui/dialogs/Popover.tsx'
import RoleOffers from './RoleOffers.tsx'
import { useRoleOffers } from './role-offers.ts'

/**
 * Shows and answers invitations into families and onto the staff of clubs, on every page. `profile` is the address of
 * the player's own family.
 */
export function ClanInvitationsBell({ profile = '/profile?tab=clan' }: { profile?: string }) {
  const system = useClanSystem()
  const [isOpen, setIsOpen] = useState(false)
  // Until the offers have loaded they count as none, so the bell starts with the family
  // invitations alone.
  const { data: offers = [] } = useRoleOffers()
  const invitations = system.pendingInvitations.length
  // The badge counts new invitations, whereas the popover lists invitations as soon as some are
  // pending. With three pending, one of them new, and two offers, it shows 3.
  const count = system.newInvitations.length + offers.length
  const title = offers.length ? 'Приглашения' : 'Приглашения в семью'
  useInvitationNews(system, profile)
  // Visitors without a player get no bell. This return has to stay below the hooks, which React
  // needs to run in the same order on every render.
  if (!system.player) return null
  return (
    <Popover opened={isOpen} onChange={setIsOpen} position="bottom-end" width="min(22rem, 94vw)" shadow="md">
      <Indicator label={count} disabled={!count} color="danger" size={18} offset={8} processing>
        <Popover.Target>
          <ActionIcon aria-label={count ? `${title}: ${count}` : title} onClick={() => setIsOpen(!isOpen)}>
            <Bell size={20} />
          </ActionIcon>
        </Popover.Target>
      </Indicator>
      <Popover.Dropdown>
        <Text fw={700} mb="sm">
          {title}
        </Text>
        <RoleOffers isAsked />
        {invitations > 0 && (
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
        )}
        {!invitations && !offers.length && <Text c="dimmed">Нет новых приглашений</Text>}
      </Popover.Dropdown>
    </Popover>
  )
}
