import { Notifications, useNotifications } from '@mantine/notifications'
import { ConsentHost } from '@/club-site/consent/ConsentHost.tsx'
import { NotificationHost } from '@/core/notifications/NotificationHost.tsx'
import { EmailHost } from '@/core/sign-in/EmailHost.tsx'
import { ConfirmHost } from '@/ui/dialogs/ConfirmHost.tsx'
import { useUndoKey } from '@/ui/feedback/undo.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import classes from './Hosts.module.css'

export default function Hosts() {
  // Beside a sidebar the tabs are at the top, and what is pressed for each row on the right.
  const isDesktop = useScreen('desktop')
  const { notifications } = useNotifications()
  useUndoKey()
  return (
    <>
      <Notifications
        className={classes.messages}
        data-stays={notifications.some(({ autoClose }) => autoClose === false) || undefined}
        // As wide as on a phone, so that a table's buttons in the middle stay free.
        containerWidth={340}
        notificationMaxHeight="70vh"
        position={isDesktop ? 'bottom-left' : 'top-center'}
        mt={isDesktop ? undefined : 'calc(var(--notice) + var(--sat))'}
      />
      <NotificationHost />
      <ConfirmHost />
      <ConsentHost />
      <EmailHost />
    </>
  )
}
