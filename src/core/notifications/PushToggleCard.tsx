/*
 * Shows a card with a switch for push notifications on this device. State and switching come from
 * `useDevicePushes`; the card picks icon, text and control to match.
 */
import { Loader, Switch } from '@mantine/core'
import { Bell, BellOff } from 'lucide-react'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PUSH_KEY } from '../site/settings.ts'
import classes from './PushToggleCard.module.css'
import { isPushSupported } from './push-subscription.ts'
import { useDevicePushes } from './use-device-pushes.ts'

const TITLE = 'Push-уведомления'

/**
 * Handed to the hook with the player's id; the card itself renders none of these.
 */
const TEXTS = {
  on: 'Уведомления включены 🔔',
  off: 'Уведомления отключены',
  denied: 'Разрешите уведомления в настройках браузера',
  failed: 'Ошибка при изменении настроек',
}

/** Lets a person choose whether this device tells him what concerns him; nothing where it can't. */
export function PushToggleCard({ playerId }: { playerId?: string }) {
  const { isOn, isPending, isBusy, toggle } = useDevicePushes(playerId, TEXTS)
  // Stands after the hook, since React needs the same hooks in the same order on every render.
  // Without a key or browser support the card takes no room at all. While the state is pending or
  // being changed, a loader replaces the switch, so it can't be flipped again meanwhile.
  if (!PUSH_KEY || !isPushSupported()) return null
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
