import { Button } from '@mantine/core'
import { Link } from 'react-router'
import { loadDeviceSettings, saveDeviceSettings, useDeviceSettings } from '../../device/settings.ts'
import { TELLS_OF_COOKIES } from '../../site/settings.ts'
import classes from './CookieNotice.module.css'

const KEY = 'cookie-notice'
const UNREAD = { isRead: false }

const load = () => loadDeviceSettings(KEY, UNREAD)

/** Whether it waits for a first look on this device. */
export const useCookieNotice = () => !useDeviceSettings(load).isRead && TELLS_OF_COOKIES

/** Tells visitors what the site keeps on their device, where its operator wants that said. */
export function CookieNotice() {
  return (
    useCookieNotice() && (
      <aside className={classes.notice} aria-label="Уведомление о cookies">
        <p className={classes.text}>
          Сайт использует cookies, чтобы помнить вас и ваши настройки. <Link to="/privacy">Подробнее</Link>
        </p>
        <Button size="sm" variant="default" onClick={() => saveDeviceSettings(KEY, UNREAD, { isRead: true })}>
          Понятно
        </Button>
      </aside>
    )
  )
}
