import { Notifications } from '@mantine/notifications'
import { NotificationHost } from '@/core/notifications/NotificationHost.tsx'
import { ConfirmHost } from '@/ui/ConfirmHost.tsx'

export default function Hosts() {
  return (
    <>
      <Notifications position="top-center" mt="var(--notice)" />
      <NotificationHost />
      <ConfirmHost />
    </>
  )
}
