/*
 * Gathers what concerns the players in four tabs: event switches, templates, sending by hand and
 * history. The first two edit the shared form, while the other two work with the club's
 * notification log through their own requests. The member count is read once here for both the
 * heading and the manual form.
 */
import { Stack } from '@mantine/core'
import type { Tables } from '@/core/backend/database.types.ts'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted } from '@/ui/text/format.ts'
import { AutomaticPushes } from './AutomaticPushes.tsx'
import { ManualPushForm } from './ManualPushForm.tsx'
import { PushHistory } from './PushHistory.tsx'
import { PushTemplateCards } from './PushTemplateCards.tsx'
import { useActiveMemberCount } from './queries.ts'
import type { PushForm } from './use-push-settings.ts'

interface PlayerNotificationsProps {
  club: Tables<'clans'>
  form: PushForm
}

/**
 * Nominative forms for one, few and many: 1 активный участник, 2 активных участника, 5 активных
 * участников.
 */
const ACTIVE_MEMBERS = [
  'активный участник клуба',
  'активных участника клуба',
  'активных участников клуба',
] as const

/** What the club's players are told: by itself, in which words, and by hand. */
export function PlayerNotifications({ club, form }: PlayerNotificationsProps) {
  // Zero also stands for a count that has not loaded yet or could not be read, so the heading may
  // start at 0.
  const { data: count = 0 } = useActiveMemberCount(club.id)
  return (
    <Stack gap="md">
      <SectionHeading title="Уведомления для игроков" caption={counted(count, ACTIVE_MEMBERS)} />
      <PanelTabs
        label="Уведомления для игроков"
        tabs={[
          {
            id: 'settings',
            label: 'Типы',
            content: <AutomaticPushes form={form} />,
          },
          {
            id: 'templates',
            label: 'Шаблоны',
            content: <PushTemplateCards form={form} />,
          },
          {
            id: 'send',
            label: 'Отправить',
            content: <ManualPushForm club={club} count={count} />,
            keepsInput: true,
          },
          { id: 'history', label: 'История', content: <PushHistory clubId={club.id} /> },
        ]}
      />
    </Stack>
  )
}
