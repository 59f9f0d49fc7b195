import { notifications } from '@mantine/notifications'

const show = (color: string, closeAfter: number) => (title: string, message?: string) =>
  notifications.show({
    color,
    autoClose: closeAfter,
    withBorder: true,
    ...(message ? { title, message } : { message: title }),
  })

/** Short words about what just happened. Refusals stay longer: they are to be read. */
export const toast = {
  success: show('live', 3000),
  info: show('gray', 4000),
  warning: show('warning', 6000),
  error: show('danger', 8000),
}
