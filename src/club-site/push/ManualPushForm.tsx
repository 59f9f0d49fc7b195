import { Text, Textarea, TextInput } from '@mantine/core'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { sendManualPush, tellOutcome } from './actions.ts'
import { notificationLogKey } from './queries.ts'

const EMPTY = { title: '', body: '' }

interface ManualPushFormProps {
  clubId: string
  count: number
}

/** Says something to all members at once. */
export function ManualPushForm({ clubId, count }: ManualPushFormProps) {
  const form = useSubmitForm({
    stored: EMPTY,
    afterwards: EMPTY,
    submit: (_, push) => sendManualPush(clubId, push),
    done: tellOutcome,
    failed: 'Ошибка отправки',
    reloads: [notificationLogKey(clubId)],
  })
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
