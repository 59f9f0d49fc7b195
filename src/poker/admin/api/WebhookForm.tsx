/*
 * Collects a name, an address and a choice of events, and hands them to `create` on submit. The
 * three values are state of this form alone until then, and are emptied afterwards for the next
 * webhook.
 */
import { Button, Chip, Group, Input, Stack, TextInput } from '@mantine/core'
import { type FormEvent, useState } from 'react'
import { toast } from '@/ui/feedback/toast.ts'
import { WEBHOOK_EVENTS } from './api-lists.ts'

interface WebhookFormProps {
  /**
   * Returns nothing to wait for, so the form empties itself right after the call.
   */
  create: (name: string, url: string, events: string[]) => void
}

export function WebhookForm({ create }: WebhookFormProps) {
  const [name, setName] = useState('')
  const [url, setUrl] = useState('')
  const [events, setEvents] = useState<string[]>([])
  const submit = (event: FormEvent) => {
    // Without this the browser would submit the form itself and load the page anew, which would
    // lose the webhooks held in memory.
    event.preventDefault()
    // Leaves before anything is reset, so what was typed stays. Events are not required: a webhook
    // may have none.
    if (!name || !url) return toast.error('Name and URL are required')
    create(name, url, events)
    setName('')
    setUrl('')
    setEvents([])
  }
  return (
    <Stack component="form" gap="md" onSubmit={submit}>
      <TextInput
        label="Webhook Name"
        placeholder="My Webhook"
        value={name}
        onChange={({ target }) => setName(target.value)}
      />
      <TextInput
        label="Endpoint URL"
        placeholder="https://example.com/webhooks/poker"
        value={url}
        onChange={({ target }) => setUrl(target.value)}
      />
      <Input.Wrapper label="Events" labelElement="div">
        <Chip.Group multiple value={events} onChange={setEvents}>
          <Group gap="sm" mt="xs">
            {WEBHOOK_EVENTS.map((event) => (
              <Chip key={event} value={event} size="md">
                {event}
              </Chip>
            ))}
          </Group>
        </Chip.Group>
      </Input.Wrapper>
      <Button type="submit">Create Webhook</Button>
    </Stack>
  )
}
