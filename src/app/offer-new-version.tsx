import { Button } from '@mantine/core'
import { notifications } from '@mantine/notifications'

/** Stays until it is answered: the moment is the person's choice, in a break for example. */
export function offerNewVersion() {
  notifications.show({
    id: 'new-version',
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
  })
}
