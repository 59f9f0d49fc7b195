import { Text } from '@mantine/core'
import { confirm, withdrawQuestion } from '@/ui/dialogs/confirm.tsx'
import { AddEmail } from '../sign-in/forms/AddEmail.tsx'

/** Nothing but this session opens a guest's player. */
export const mayLoseGuest = () =>
  confirm({
    title: 'Выйти и потерять игрока?',
    text: (
      <>
        <Text mb="md">
          Он есть только в этом браузере. После выхода его алмазы, билеты и места за столами пропадут. С email
          и паролем он останется вашим.
        </Text>
        <AddEmail onAdded={withdrawQuestion} />
      </>
    ),
    action: 'Выйти без него',
    refusal: 'Остаться',
    danger: true,
  })
