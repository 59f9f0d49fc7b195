/*
 * Renders the admin's half of the push settings: one card about the current device and one about
 * the events worth reporting. The device card goes through useDevicePushes and can send a trial
 * push to the signed-in account. The events card holds no state of its own: it reads and changes
 * the form it is given. Where the browser lacks push support, a hint replaces the device card, but
 * the event switches stay usable because they belong to the club.
 */
import { Button, Group, Select, Switch } from '@mantine/core'
import { BellOff } from 'lucide-react'
import type { Tables } from '@/core/backend/database.types.ts'
import { isPushSupported } from '@/core/notifications/push-subscription.ts'
import { useDevicePushes } from '@/core/notifications/use-device-pushes.ts'
import { useAuth } from '@/core/session/session.tsx'
import { PUSH_KEY } from '@/core/site/settings.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused } from '@/core/writing/write.ts'
import { useOwnPlayer } from '@/player/own-player.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { sendTestPush } from './actions.ts'
import { EventSwitches } from './EventSwitches.tsx'
import { ADMIN_PUSH_EVENTS, REMINDER_TIMES } from './events.ts'
import type { PushForm } from './use-push-settings.ts'

interface AdminPushSettingsProps {
  club: Tables<'clans'>
  /**
   * The same form object also serves the players' half of the tab, so a change made here is
   * visible there.
   */
  form: PushForm
}

/** What the head of the club is told, and whether this device tells it. */
export const AdminPushSettings = ({ club, form }: AdminPushSettingsProps) => (
  <>
    {isPushSupported() ? (
      <DeviceCard club={club} />
    ) : (
      <Card
        leading={<BellOff size={20} aria-hidden />}
        title="Push-уведомления не поддерживаются в этом браузере."
        caption="Используйте Chrome, Edge или Safari на мобильном устройстве."
      >
        На iPhone и iPad сначала добавьте сайт на экран «Домой» (кнопка «Поделиться») и откройте его оттуда.
      </Card>
    )}
    <EventsCard form={form} />
  </>
)

const DEVICE_TEXTS = {
  on: 'Push-уведомления включены!',
  off: 'Push-уведомления отключены',
  denied: 'Не удалось подписаться. Разрешите уведомления в браузере.',
  failed: 'Ошибка подписки',
}

/**
 * Mounted only where isPushSupported() holds, so the subscription hook below does not run in other
 * browsers.
 */
function DeviceCard({ club }: { club: Tables<'clans'> }) {
  const { user } = useAuth()
  const { data: player } = useOwnPlayer()
  // The player is undefined until its query has data, so the id passed here may be missing. The
  // button below stays disabled as long as isPending is set.
  const {
    isOn,
    isPending,
    isBusy,
    toggle: toggleDeviceSubscription,
  } = useDevicePushes(player?.id, DEVICE_TEXTS)
  // The text returned by sendTestPush becomes the success message unchanged: with one delivery it
  // reads «Отправлено! (sent: 1)».
  const [test, isTesting] = useWrite(
    async () => {
      if (!user) throw new Refused('Необходима авторизация')
      // Addresses the account, not this device's subscription.
      return sendTestPush(user.id, club.name)
    },
    { done: (told) => told },
  )
  // This return has to stay below the hooks, since React needs them called in the same order on
  // each render.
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

/**
 * Turning tells_head off hides the details but leaves their values in the form. Select works with
 * strings and the form with numbers: 30 is shown as '30', and picking '60' stores 60. For that,
 * value and onChange must come after the spread field props and override them. Without
 * allowDeselect={false} a cleared choice would give null, which Number turns into 0.
 */
const EventsCard = ({ form }: { form: PushForm }) => (
  <Card
    title="Уведомления для админа"
    caption="Получайте push-уведомления о событиях в клубе"
    actions={<Switch aria-label="Уведомления для админа" {...form.field('tells_head')} />}
  >
    {form.values.tells_head && <EventSwitches events={ADMIN_PUSH_EVENTS} form={form} />}
    {form.values.tells_head && form.values.tournament_reminder && (
      <Select
        label="Напоминать за"
        data={REMINDER_TIMES}
        allowDeselect={false}
        {...form.field('reminder_minutes')}
        value={String(form.values.reminder_minutes)}
        onChange={(minutes) => form.set({ reminder_minutes: Number(minutes) })}
      />
    )}
  </Card>
)
