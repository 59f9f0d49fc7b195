import { Button } from '@mantine/core'
import { notifications } from '@mantine/notifications'
import { counted } from '@/ui/text/format.ts'
import type { OfflineAction } from './action.ts'
import classes from './tell-refused.module.css'
import { ACTIONS } from './words.ts'

const id = 'refused-changes'

/** Stays on every screen until it has been read: what was done without a connection, and is not so. */
export function tellRefused(refused: OfflineAction[], forget: (refused: OfflineAction[]) => void) {
  if (!refused.length) return notifications.hide(id)
  const notice = {
    id,
    color: 'danger',
    autoClose: false,
    withBorder: true,
    className: classes.notice,
    withCloseButton: false,
    title: `${counted(refused.length, ACTIONS)} не удалось синхронизировать`,
    message: (
      <>
        <ul className={classes.list}>
          {refused.map((action) => (
            <li key={action.id}>
              {action.title}. {action.refusal}.
            </li>
          ))}
        </ul>
        <Button variant="default" onClick={() => forget(refused)}>
          Понятно
        </Button>
      </>
    ),
  }
  notifications.show(notice)
  // `show` leaves an open notice as it is, but there may be more to tell by now.
  notifications.update(notice)
}
