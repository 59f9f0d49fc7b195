import { Button, Stack, Text, Textarea, TextInput } from '@mantine/core'
import { RotateCcw } from 'lucide-react'
import { useDeviceSettings } from '@/core/device/settings.ts'
import { loadPushTemplates, savePushTemplates } from '@/core/notifications/club-push.ts'
import {
  DEFAULT_PUSH_TEMPLATES,
  type PlayerPushEvent,
  PUSH_VARIABLES,
  type PushTemplate,
} from '@/core/notifications/club-push-texts.ts'
import { Card } from '@/ui/Card.tsx'
import { toast } from '@/ui/toast.ts'
import { PLAYER_PUSH_EVENTS } from './events.ts'
import type { ChangeSettings } from './timed-pushes.ts'

interface PushTemplateCardsProps {
  clubId: string
  changeSettings: ChangeSettings
}

/** How the club words what its players are told by itself. */
export function PushTemplateCards({ clubId, changeSettings }: PushTemplateCardsProps) {
  const templates = useDeviceSettings(() => loadPushTemplates(clubId))
  const change = (key: PlayerPushEvent, words: Partial<PushTemplate>) =>
    changeSettings(() => savePushTemplates(clubId, { ...templates, [key]: { ...templates[key], ...words } }))
  const reset = (key: PlayerPushEvent) => {
    change(key, DEFAULT_PUSH_TEMPLATES[key])
    toast.success('Шаблон сброшен')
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
            maxLength={200}
            placeholder={DEFAULT_PUSH_TEMPLATES[key].title}
            value={templates[key].title}
            onChange={(event) => change(key, { title: event.currentTarget.value })}
          />
          <Textarea
            label="Текст"
            autosize
            minRows={2}
            maxLength={1000}
            value={templates[key].body}
            onChange={(event) => change(key, { body: event.currentTarget.value })}
          />
        </Card>
      ))}
    </Stack>
  )
}
