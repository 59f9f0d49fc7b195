import { Button } from '@mantine/core'
import { notifications } from '@mantine/notifications'

/** Stays until it is answered: the moment is the person's choice, in a break for example. Call the result to take it back. */
export function offerNewVersion(onPutOff: () => void): () => void {
  let isTakenBack = false
  const id = notifications.show({
    color: 'gray',
    autoClose: false,
    withBorder: true,
    title: 'Вышла новая версия',
    message: (
      <>
        Обновите страницу, когда будет удобно. Турнир продолжится с того же места.
        <Button display="block" mt="xs" onClick={() => location.reload()}>
          Обновить
        </Button>
      </>
    ),
    onClose: () => isTakenBack || onPutOff(),
  })
  return () => {
    isTakenBack = true
    notifications.hide(id)
  }
}
