import { Notifications } from '@mantine/notifications'
import { NotificationHost } from '@/core/notifications/NotificationHost.tsx'
import { ConfirmHost } from '@/ui/ConfirmHost.tsx'
import classes from './Hosts.module.css'

export default function Hosts() {
  return (
    <>
      <Notifications
        className={classes.messages}
        position="top-center"
        mt="calc(var(--notice) + var(--sat))"
      />
      <NotificationHost />
      <ConfirmHost />
    </>
  )
}
