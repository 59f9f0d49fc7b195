import { notifications, notificationsStore } from '@mantine/notifications'

const MOST_SHOWN = 3

/** Words that stood in line would come long after their deed: the oldest give way, what is to be read last. */
function makeRoom() {
  notifications.updateState(notificationsStore, (shown) => {
    if (shown.length < MOST_SHOWN) return shown
    const leaving = shown.find(({ color }) => color !== 'danger') ?? shown[0]
    return shown.filter((one) => one !== leaving)
  })
}

const show = (color: string, closeAfter: number) => (title: string, message?: string) => {
  makeRoom()
  notifications.show({
    color,
    autoClose: closeAfter,
    withBorder: true,
    ...(message ? { title, message } : { message: title }),
  })
}

/** Short words about what just happened. Refusals stay longer: they are to be read. */
export const toast = {
  success: show('live', 3000),
  info: show('gray', 4000),
  warning: show('warning', 6000),
  error: show('danger', 8000),
}
