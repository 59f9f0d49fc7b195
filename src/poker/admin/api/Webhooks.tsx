/*
 * Shows the webhooks on one side, and on the other the form for a new one with the outcome of the
 * last test. It holds no state: everything comes from `useWebhooks`, and each button calls back
 * into it. A changed list then comes down again as props.
 */
import { Alert, Badge, Button, Code, Group, SimpleGrid, Stack, Switch, Text } from '@mantine/core'
import { CircleCheck, CircleX, Clock, Play, Webhook as WebhookIcon } from 'lucide-react'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import type { useWebhooks, Webhook } from './use-webhooks.ts'
import { WebhookForm } from './WebhookForm.tsx'

/**
 * Taken from the hook itself, so its whole return value can be spread into this component and the
 * two cannot drift apart.
 */
type WebhooksProps = ReturnType<typeof useWebhooks>

/**
 * `actions` gathers what is left over, namely `test`, `flip` and `remove`, and goes to each block.
 * `result` is undefined until the first test, so no alert is drawn before that. There is one
 * result for all webhooks, and a later test replaces it.
 */
export const Webhooks = ({ webhooks, result, create, ...actions }: WebhooksProps) => (
  <SimpleGrid cols={{ base: 1, md: 2 }} spacing="md">
    <Card title="Active Webhooks">
      {webhooks.length ? (
        <Stack gap="xl">
          {webhooks.map((webhook) => (
            <WebhookBlock key={webhook.id} webhook={webhook} {...actions} />
          ))}
        </Stack>
      ) : (
        <EmptyState icon={WebhookIcon} title="No webhooks configured" />
      )}
    </Card>
    <Card title="Create Webhook">
      <WebhookForm create={create} />
      {result && (
        <Alert
          variant="outline"
          color={result.isSuccess ? 'live' : 'danger'}
          icon={result.isSuccess ? <CircleCheck /> : <CircleX />}
          title={result.message}
        >
          Это пример: ничего не отправлено
        </Alert>
      )}
    </Card>
  </SimpleGrid>
)

interface WebhookBlockProps extends Pick<WebhooksProps, 'test' | 'flip' | 'remove'> {
  webhook: Webhook
}

/**
 * The callbacks get the webhook object itself, not its id, because `flip` and `remove` find it by
 * identity. A copy passed instead would match nothing. The line about triggering and success is
 * fixed text, not counted from tests.
 */
function WebhookBlock({ webhook, test, flip, remove }: WebhookBlockProps) {
  const { name, url, events, isActive } = webhook
  return (
    <Stack gap="sm">
      <Group gap="sm">
        <Text fw={700}>{name}</Text>
        <Badge variant={isActive ? 'filled' : 'light'} color={isActive ? 'live' : 'gray'}>
          {isActive ? 'Active' : 'Paused'}
        </Badge>
        <Button
          ml="auto"
          variant="default"
          leftSection={<Play size={18} aria-hidden />}
          onClick={() => test(webhook)}
        >
          Test
        </Button>
        <Switch aria-label={`Active: ${name}`} checked={isActive} onChange={() => flip(webhook)} />
      </Group>
      <Code style={{ overflowWrap: 'anywhere' }}>{url}</Code>
      {events.length > 0 && (
        <Group gap="xs">
          {events.map((event) => (
            <Badge key={event} variant="outline" color="gray" tt="none">
              {event}
            </Badge>
          ))}
        </Group>
      )}
      <Group gap="sm">
        <Clock size={16} aria-hidden />
        <Text c="dimmed" size="sm">
          Never triggered
        </Text>
        <Text c="live" size="sm">
          100% success
        </Text>
        <Button ml="auto" variant="subtle" color="warning" onClick={() => remove(webhook)}>
          Delete
        </Button>
      </Group>
    </Stack>
  )
}
