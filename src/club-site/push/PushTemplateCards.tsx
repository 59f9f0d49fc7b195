/*
 * Gives each automatic player event a card for editing its title and text in the shared form. Each
 * field is checked for unknown variables as it is drawn, and a button puts the default wording
 * back.
 */
import { Button, Stack, Text, Textarea, TextInput } from '@mantine/core'
import { RotateCcw } from 'lucide-react'
import {
  DEFAULT_PUSH_TEMPLATES,
  findUnknownVariable,
  type PlayerPushEvent,
  PUSH_VARIABLES,
} from '@/core/notifications/club-push-texts.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PLAYER_PUSH_EVENTS } from './events.ts'
import type { PushForm } from './use-push-settings.ts'

/** How the club words what its players are told by itself. */
export function PushTemplateCards({ form }: { form: PushForm }) {
  // Both fields change in a single set: for 'rating_change' these are rating_change_title and
  // rating_change_body. The other events keep their wording.
  const reset = (key: PlayerPushEvent) => {
    const { title, body } = DEFAULT_PUSH_TEMPLATES[key]
    form.set({ [`${key}_title`]: title, [`${key}_body`]: body })
    toast.success('Шаблон сброшен')
  }
  // Wraps form.field to add the warning about variables; the limit is passed on, 200 for titles
  // and 1000 for texts.
  const field = (name: `${PlayerPushEvent}_${'title' | 'body'}`, limit: number) => {
    const props = form.field(name, limit)
    // A value that is null or undefined is checked as an empty text.
    const unknown = findUnknownVariable(form.values[name] ?? '')
    // The form's own error takes precedence; the warning fills the place only when there is none.
    return { ...props, error: props.error || (unknown && `${unknown} игроки увидят так, как написано`) }
  }
  return (
    <Stack gap="md">
      {PLAYER_PUSH_EVENTS.map(({ key, label, icon: Icon }) => (
        <Card
          key={key}
          leading={<Icon size={20} aria-hidden />}
          title={label}
          footer={
            <>
              <Text size="sm" c="dimmed" flex="1 1 12rem">
                Переменные: {PUSH_VARIABLES.join(' ')}
              </Text>
              <Button variant="subtle" leftSection={<RotateCcw size={18} />} onClick={() => reset(key)}>
                Сбросить
              </Button>
            </>
          }
        >
          <TextInput
            label="Заголовок"
            placeholder={DEFAULT_PUSH_TEMPLATES[key].title}
            {...field(`${key}_title`, 200)}
          />
          <Textarea label="Текст" autosize minRows={2} {...field(`${key}_body`, 1000)} />
        </Card>
      ))}
    </Stack>
  )
}
