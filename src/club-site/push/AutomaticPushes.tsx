import { Switch } from '@mantine/core'
import { useDeviceSettings } from '@/core/device/settings.ts'
import {
  loadPlayerPushSettings,
  type PlayerPushSettings,
  savePlayerPushSettings,
} from '@/core/notifications/club-push.ts'
import type { PlayerPushEvent } from '@/core/notifications/club-push-texts.ts'
import { Card } from '@/ui/Card.tsx'
import { EventSwitches } from './EventSwitches.tsx'
import { PLAYER_PUSH_EVENTS } from './events.ts'
import type { ChangeSettings } from './timed-pushes.ts'

interface AutomaticPushesProps {
  clubId: string
  changeSettings: ChangeSettings
}

export function AutomaticPushes({ clubId, changeSettings }: AutomaticPushesProps) {
  const { enabled, events } = useDeviceSettings(() => loadPlayerPushSettings(clubId))
  const change = (changes: Partial<PlayerPushSettings>) =>
    changeSettings(() => savePlayerPushSettings(clubId, changes))
  const toggle = (key: PlayerPushEvent) => change({ events: { ...events, [key]: !events[key] } })
  return (
    <Card
      title="Автоматические уведомления"
      caption="Игроки получат push при срабатывании события"
      actions={
        <Switch
          aria-label="Автоматические уведомления"
          checked={enabled}
          onChange={() => change({ enabled: !enabled })}
        />
      }
    >
      {enabled && <EventSwitches events={PLAYER_PUSH_EVENTS} wanted={events} onToggle={toggle} />}
    </Card>
  )
}
