/*
 * Lets the admin write a title and a text, asks for confirmation and hands both to sendManualPush.
 * After a success the fields are emptied and the club's history is reloaded.
 */
import { Text, Textarea, TextInput } from '@mantine/core'
import type { Tables } from '@/core/backend/database.types.ts'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, formatNumber } from '@/ui/text/format.ts'
import { sendManualPush, tellOutcome } from './actions.ts'
import { notificationLogKey } from './queries.ts'

/**
 * Dative forms for one, few and many, as «Отправить» requires: 1 участнику, 3 участникам, 5
 * участникам.
 */
const TO_PARTICIPANTS = ['участнику', 'участникам', 'участникам'] as const
const EMPTY = { title: '', body: '' }

interface ManualPushFormProps {
  club: Pick<Tables<'clans'>, 'id' | 'name'>
  /**
   * Serves the wording only: sendManualPush reads the recipients anew, so the number reached may
   * differ from the one confirmed.
   */
  count: number
}

/** Says something to all members at once. */
export function ManualPushForm({ club, count }: ManualPushFormProps) {
  const form = useSubmitForm({
    stored: EMPTY,
    afterwards: EMPTY,
    // Enter in the title leads here, too; pressed once more, it sends nothing.
    ask: (_, { title }) =>
      confirm({
        title: `Отправить ${counted(count, TO_PARTICIPANTS)} клуба «${club.name}»?`,
        text: `«${title.trim()}». Вернуть сообщение нельзя.`,
        action: 'Отправить',
        refusal: 'Отмена',
        danger: true,
      }),
    // Throws when nothing was sent and nothing is waiting, so such an outcome counts as a failure
    // and not as done.
    submit: (_, push) => sendManualPush(club.id, push),
    done: tellOutcome,
    failed: 'Ошибка отправки',
    reloads: [notificationLogKey(club.id)],
  })
  // Only the checks and the question trim these: a title of three blanks blocks the button, but «
  // Привет » is sent with its blanks.
  const { title, body } = form.values
  return (
    <Card
      title="Ручная отправка"
      caption={`Отправить произвольное уведомление всем участникам клуба (${formatNumber(count)})`}
    >
      <SubmitForm
        form={form}
        action={`Отправить всем (${formatNumber(count)})`}
        busyAction="Отправка..."
        isBlocked={!title.trim() || !body.trim()}
      >
        <TextInput label="Заголовок" placeholder="Заголовок уведомления" {...form.field('title', 200)} />
        <Textarea
          label="Текст сообщения"
          placeholder="Текст уведомления для игроков..."
          autosize
          minRows={3}
          {...form.field('body', 1000)}
        />
        <Text size="sm" c="dimmed">
          Придёт тем, кто включил уведомления на своём устройстве.
        </Text>
      </SubmitForm>
    </Card>
  )
}
