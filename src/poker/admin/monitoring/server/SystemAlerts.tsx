/*
 * Shows the alerts kept by `useAlerts`, with a count of those not yet acknowledged and buttons to
 * acknowledge one or clear them all. It holds no state itself: list and actions come in as props,
 * typed after the hook's result, so the two have to change together.
 */
import { ActionIcon, Alert, Badge, Button, Group, ScrollArea, Stack, Text } from '@mantine/core'
import { Check, CircleCheck, CircleX, TriangleAlert } from 'lucide-react'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatClockTime } from '@/ui/text/format.ts'
import type { useAlerts } from './use-alerts.ts'

export function SystemAlerts({ alerts, acknowledge, clear }: ReturnType<typeof useAlerts>) {
  // Counts unacknowledged alerts, so the badge can vanish while the list still has rows: three
  // alerts with one acknowledged show 2.
  const fresh = alerts.filter(({ isAcknowledged }) => !isAcknowledged).length
  // Acknowledging turns an alert grey whatever its type, dims its message and takes its button
  // away, but the icon still tells an error from a warning. "Clear All" depends on the whole list,
  // not on the count, so acknowledged alerts can be cleared too.
  return (
    <Card
      title="System Alerts"
      actions={
        <>
          {fresh > 0 && (
            <Badge variant="filled" color="warning">
              {fresh}
            </Badge>
          )}
          <Button
            variant="default"
            disabled={!alerts.length}
            onClick={() => {
              clear()
              toast.success('Alerts cleared')
            }}
          >
            Clear All
          </Button>
        </>
      }
    >
      {alerts.length ? (
        <ScrollArea.Autosize mah="26rem">
          <Stack gap="sm">
            {alerts.map(({ id, type, message, at, isAcknowledged }) => (
              <Alert
                key={id}
                variant="outline"
                color={isAcknowledged ? 'gray' : type === 'error' ? 'danger' : 'warning'}
                icon={type === 'error' ? <CircleX /> : <TriangleAlert />}
              >
                <Group justify="space-between" wrap="nowrap">
                  <div>
                    <Text c={isAcknowledged ? 'dimmed' : undefined}>{message}</Text>
                    <Text c="dimmed" size="sm">
                      {formatClockTime(at)}
                    </Text>
                  </div>
                  {!isAcknowledged && (
                    <ActionIcon aria-label={`Прочитано: ${message}`} onClick={() => acknowledge(id)}>
                      <Check size={18} />
                    </ActionIcon>
                  )}
                </Group>
              </Alert>
            ))}
          </Stack>
        </ScrollArea.Autosize>
      ) : (
        <EmptyState icon={CircleCheck} title="No alerts" />
      )}
    </Card>
  )
}
