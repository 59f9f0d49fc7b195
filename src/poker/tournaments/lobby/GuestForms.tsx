import { Anchor, Text, TextInput } from '@mantine/core'
import { Link } from 'react-router'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { playAsGuest } from '@/core/sign-in/email-accounts.ts'
import { AddEmail } from '@/core/sign-in/forms/AddEmail.tsx'
import { demand } from '@/core/sign-in/forms/checks.ts'
import { useSignInAddress } from '@/core/sign-in/use-sign-in-address.ts'
import { Card } from '@/ui/surfaces/Card.tsx'

const MOST_LETTERS = 40

/** The field's id: whoever wants to play before he has a name is led there. */
export const GUEST_NAME = 'guest-name'

/** A name is all that it takes to play. */
export function NameForm({ level = 2 }: { level?: 1 | 2 }) {
  const signIn = useSignInAddress()
  const form = useSubmitForm({
    stored: { name: '' },
    isFleeting: true,
    validate: { name: demand('Введите имя') },
    submit: (_, { name }) => playAsGuest(name),
    done: 'Профиль создан!',
    failed: 'Ошибка создания профиля',
  })
  return (
    <Card level={level} title="Онлайн Покер" caption="Введите имя, чтобы начать играть">
      <SubmitForm form={form} action="Начать играть">
        <TextInput
          id={GUEST_NAME}
          label="Ваше имя"
          placeholder="Введите имя..."
          autoComplete="nickname"
          {...form.field('name', MOST_LETTERS)}
        />
      </SubmitForm>
      <Text size="sm">
        Уже играли у нас?{' '}
        <Anchor component={Link} to={signIn} size="sm" underline="always">
          Войти
        </Anchor>
      </Text>
    </Card>
  )
}

/** A guest's player belongs to this browser alone, and is lost with its stored data, unless he adds an email. */
export const KeepGuestForm = () => (
  <Card
    title="Сохраните своего игрока"
    caption="Пока он живёт только в этом браузере. С email и паролем билеты не пропадут."
  >
    <AddEmail action="Сохранить" />
  </Card>
)
