/*
 * Shows the main switch for automatic pushes to players and, only while it is on, one switch per
 * event; hiding those leaves their values in the form untouched.
 */
import { Switch } from '@mantine/core'
import { Card } from '@/ui/surfaces/Card.tsx'
import { EventSwitches } from './EventSwitches.tsx'
import { PLAYER_PUSH_EVENTS } from './events.ts'
import type { PushForm } from './use-push-settings.ts'

export const AutomaticPushes = ({ form }: { form: PushForm }) => (
  <Card
    title="Автоматические уведомления"
    caption="Игроки получат push при срабатывании события"
    actions={<Switch aria-label="Автоматические уведомления" {...form.field('tells_players')} />}
  >
    {form.values.tells_players && <EventSwitches events={PLAYER_PUSH_EVENTS} form={form} />}
  </Card>
)
