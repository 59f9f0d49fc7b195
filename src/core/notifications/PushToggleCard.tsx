import { Loader, Switch } from '@mantine/core'
import { useQuery } from '@tanstack/react-query'
import { Bell, BellOff } from 'lucide-react'
import { Card } from '@/ui/Card.tsx'
import { useAuth } from '../session/session.tsx'
import { PUSH_KEY } from '../site/settings.ts'
import { useWrite } from '../writing/use-write.ts'
import { Refused } from '../writing/write.ts'
import classes from './PushToggleCard.module.css'
import { isPushSubscribed, isPushSupported, subscribePush, unsubscribePush } from './push-subscription.ts'

const TITLE = 'Push-уведомления'

/** Lets a person choose whether this device tells him what concerns him; nothing where it can't. */
export function PushToggleCard({ playerId }: { playerId?: string }) {
  const { user } = useAuth()
  const isPossible = Boolean(PUSH_KEY) && isPushSupported()
  const queryKey = ['push-subscription', user?.id]
  const { data: isOn = false, isPending } = useQuery({
    queryKey,
    queryFn: isPushSubscribed,
    enabled: isPossible,
    networkMode: 'always',
  })
  const [toggle, isBusy] = useWrite(
    async () => {
      if (!user) throw new Refused('Необходима авторизация')
      if (isOn) {
        if (!(await unsubscribePush())) throw new Refused('Устройство не отписалось. Попробуйте ещё раз')
        return 'Уведомления отключены'
      }
      if (await subscribePush(user.id, playerId)) return 'Уведомления включены 🔔'
      throw new Refused(
        Notification.permission === 'granted'
          ? 'Устройство не подписалось. Попробуйте ещё раз'
          : 'Разрешите уведомления в настройках браузера',
      )
    },
    { done: (told) => told, failed: 'Ошибка при изменении настроек', reloads: [queryKey] },
  )
  if (!isPossible) return null
  const Icon = isOn ? Bell : BellOff
  return (
    <Card>
      <div className={classes.push}>
        <span className={classes.bell} data-on={isOn || undefined}>
          <Icon size={20} aria-hidden />
        </span>
        <div className={classes.about}>
          <h3>{TITLE}</h3>
          <p>
            {isOn
              ? 'Вы получаете уведомления о турнирах, результатах и рейтинге'
              : 'Включите, чтобы не пропустить турниры и результаты'}
          </p>
        </div>
        {isPending || isBusy ? (
          <Loader size="sm" aria-label="Подождите" />
        ) : (
          <Switch aria-label={TITLE} checked={isOn} onChange={toggle} />
        )}
      </div>
    </Card>
  )
}
