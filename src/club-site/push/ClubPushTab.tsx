/*
 * Loads the club's stored push settings and lays out the admin's and the players' halves side by
 * side on wide screens. Both halves get one form, created once the query has delivered its data.
 */
import { SimpleGrid, Stack } from '@mantine/core'
import type { Tables } from '@/core/backend/database.types.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { WaitingRows } from '@/ui/feedback/States.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { AdminPushSettings } from './AdminPushSettings.tsx'
import { PlayerNotifications } from './PlayerNotifications.tsx'
import { usePushForm, usePushSettings } from './use-push-settings.ts'

type Club = Tables<'clans'>

/** What the club tells its head and its players when they don't look at it. */
export default function ClubPushTab({ club }: { club: Club }) {
  return (
    <Stack gap="lg">
      <SectionHeading
        level={1}
        title="Push-уведомления"
        caption="Переключатели и шаблоны действуют для всего клуба, с какого бы устройства событие ни пришло."
      />
      <QueryState query={usePushSettings(club.id)} waiting={<WaitingRows />} isEmpty={() => false}>
        {(stored) => <Settings key={club.id} club={club} stored={stored} />}
      </QueryState>
    </Stack>
  )
}

/**
 * A component of its own because usePushForm needs the stored settings, which exist only inside
 * QueryState. The key set by the caller remounts it for another club, so edits begun for one club
 * don't carry over to the next.
 */
function Settings({ club, stored }: { club: Club; stored: Parameters<typeof usePushForm>[1] }) {
  const form = usePushForm(club.id, stored)
  return (
    <SimpleGrid cols={{ base: 1, lg: 2 }} spacing="lg">
      <Stack gap="lg">
        <AdminPushSettings club={club} form={form} />
      </Stack>
      <PlayerNotifications club={club} form={form} />
    </SimpleGrid>
  )
}
