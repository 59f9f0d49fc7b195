import { Button, Group, Select, Switch } from '@mantine/core'
import { BellOff } from 'lucide-react'
import type { Tables } from '@/core/backend/database.types.ts'
import { useDeviceSettings } from '@/core/device/settings.ts'
import {
  type AdminPushEvent,
  loadAdminPushSettings,
  type AdminPushSettings as Settings,
  saveAdminPushSettings,
} from '@/core/notifications/admin-push.ts'
import { isPushSupported } from '@/core/notifications/push-subscription.ts'
import { useDevicePushes } from '@/core/notifications/use-device-pushes.ts'
import { useAuth } from '@/core/session/session.tsx'
import { PUSH_KEY } from '@/core/site/settings.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused } from '@/core/writing/write.ts'
import { useOwnPlayer } from '@/player/own-player.ts'
import { Card } from '@/ui/Card.tsx'
import { sendTestPush } from './actions.ts'
import { EventSwitches } from './EventSwitches.tsx'
import { ADMIN_PUSH_EVENTS, REMINDER_TIMES } from './events.ts'
import type { ChangeSettings } from './timed-pushes.ts'

interface AdminPushSettingsProps {
  club: Tables<'clans'>
  changeSettings: ChangeSettings
}

/** What the head of the club is told, and whether this device tells it. */
export function AdminPushSettings(props: AdminPushSettingsProps) {
  if (!isPushSupported())
    return (
      <Card
        leading={<BellOff size={20} aria-hidden />}
        title="Push-уведомления не поддерживаются в этом браузере."
        caption="Используйте Chrome, Edge или Safari на мобильном устройстве."
      >
        На iPhone и iPad сначала добавьте сайт на экран «Домой» (кнопка «Поделиться») и откройте его оттуда.
      </Card>
    )
  return (
    <>
      <DeviceCard club={props.club} />
      <EventsCard {...props} />
    </>
  )
}

const DEVICE_TEXTS = {
  on: 'Push-уведомления включены!',
  off: 'Push-уведомления отключены',
  denied: 'Не удалось подписаться. Разрешите уведомления в браузере.',
  failed: 'Ошибка подписки',
}

function DeviceCard({ club }: { club: Tables<'clans'> }) {
  const { user } = useAuth()
  const { data: player } = useOwnPlayer()
  const {
    isOn,
    isPending,
    isBusy,
    toggle: toggleDeviceSubscription,
  } = useDevicePushes(player?.id, DEVICE_TEXTS)
  const [test, isTesting] = useWrite(
    async () => {
      if (!user) throw new Refused('Необходима авторизация')
      return sendTestPush(user.id, club.name)
    },
    { done: (told) => told },
  )
  if (!PUSH_KEY)
    return (
      <Card
        title="Push на это устройство"
        caption="На этом сервере отправка push ещё не настроена: сообщения остаются в исходящих. Ключи для неё задаёт тот, кто запускает сервер."
      />
    )
  return (
    <Card
      title="Push на это устройство"
      caption={isOn ? 'Устройство получает уведомления' : 'Подпишитесь для получения push-уведомлений'}
      actions={
        <Group gap="sm">
          {isOn && (
            <Button variant="default" loading={isTesting} onClick={test}>
              Тест
            </Button>
          )}
          <Button
            variant={isOn ? 'default' : 'filled'}
            disabled={isPending}
            loading={isBusy}
            onClick={toggleDeviceSubscription}
          >
            {isOn ? 'Отключить' : 'Включить'}
          </Button>
        </Group>
      }
    />
  )
}

function EventsCard({ club, changeSettings }: AdminPushSettingsProps) {
  const { enabled, events, reminderMinutes } = useDeviceSettings(() => loadAdminPushSettings(club.id))
  const change = (changes: Partial<Settings>) => changeSettings(() => saveAdminPushSettings(club.id, changes))
  const toggle = (key: AdminPushEvent) => change({ events: { ...events, [key]: !events[key] } })
  return (
    <Card
      title="Уведомления для админа"
      caption="Получайте push-уведомления о событиях в клубе"
      actions={
        <Switch
          aria-label="Уведомления для админа"
          checked={enabled}
          onChange={() => change({ enabled: !enabled })}
        />
      }
    >
      {enabled && <EventSwitches events={ADMIN_PUSH_EVENTS} wanted={events} onToggle={toggle} />}
      {enabled && events.tournament_reminder && (
        <Select
          label="Напоминать за"
          data={REMINDER_TIMES}
          value={String(reminderMinutes)}
          allowDeselect={false}
          onChange={(minutes) => change({ reminderMinutes: Number(minutes) })}
        />
      )}
    </Card>
  )
}
