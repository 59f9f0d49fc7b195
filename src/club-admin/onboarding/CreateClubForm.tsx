import { Textarea, TextInput } from '@mantine/core'
import { Building2 } from 'lucide-react'
import { openAccount } from '@/core/backend/account.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { USER_CLUB_KEY } from '@/core/session/club-role.ts'
import { useLacksEmail } from '@/core/session/lacks-email.ts'
import { AddEmail, EMAIL_FIRST } from '@/core/sign-in/forms/AddEmail.tsx'
import { unwrap } from '@/core/writing/write.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { useChosenClub } from '../chosen-club.ts'

interface CreateClubFormProps {
  /** The level of the heading where the form is a page of its own. */
  level?: 1
}

export default function CreateClubForm({ level }: CreateClubFormProps) {
  const lacksEmail = useLacksEmail()
  return lacksEmail() ? (
    <Card {...EMAIL_FIRST} level={level}>
      <AddEmail />
    </Card>
  ) : (
    <FoundingForm level={level} />
  )
}

/** Makes a club, its founder's place at its head and his rights, all at once. */
function FoundingForm({ level }: CreateClubFormProps) {
  const { choose } = useChosenClub()
  const form = useSubmitForm({
    stored: { name: '', description: '' },
    validate: { name: (name) => (name.trim() ? null : 'Введите название клуба') },
    submit: async (_, { name, description }) => {
      const club = await unwrap(
        backendClient.rpc('create_club', { p_name: name, p_description: description }),
      )
      // From now on it says that he works for a club, so his presses wait behind no crowd. By itself it would within the hour.
      openAccount()
        .then((account) => account.refreshSession())
        .catch(() => {})
      return club
    },
    reloads: [USER_CLUB_KEY],
    // Its panel, also for who runs another one.
    onDone: (club) => choose(club, { replace: true }),
    done: 'Клуб успешно создан!',
    failed: 'Ошибка при создании клуба',
  })
  return (
    <Card
      level={level}
      title={
        <>
          <Building2 size={22} aria-hidden /> Создать клуб
        </>
      }
      caption="Создайте свой покерный клуб и начните проводить турниры"
    >
      <SubmitForm form={form} action="Создать клуб" busyAction="Создание...">
        <TextInput
          label="Название клуба"
          withAsterisk
          placeholder="Например: Poker Masters"
          {...form.field('name', 50)}
        />
        <Textarea
          label="Описание"
          placeholder="Расскажите о вашем клубе..."
          rows={3}
          {...form.field('description', 500)}
        />
      </SubmitForm>
    </Card>
  )
}
