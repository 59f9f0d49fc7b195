/*
 * Shows the game server's own report: uptime, load, latency and play, with alerts drawn from it
 * below. `useServerHealth` supplies the report at an interval the user can pause, and the totals
 * of `usePokerTotals` stand in for table and player counts the server does not give. A restart
 * goes through a confirmation and then a backend function. While it is being sent, the restart
 * button shows as loading and the refresh button is disabled.
 */
import { ActionIcon, Badge, Button, Group, Progress, SimpleGrid, Stack, Text } from '@mantine/core'
import { Pause, Play, Power, RefreshCw } from 'lucide-react'
import { useState } from 'react'
import { callFunction } from '@/core/backend/call-function.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatKnown } from '@/ui/text/format.ts'
import { usePokerTotals } from '../../queries.ts'
import { GAME_SERVER_HOST, HEALTH_POLL_INTERVAL_MS, useServerHealth } from './health.ts'
import { ServerSign } from './ServerSign.tsx'
import { SystemAlerts } from './SystemAlerts.tsx'
import { formatUptime } from './uptime.ts'
import { useAlerts } from './use-alerts.ts'

const sendRestart = () => callFunction('restart-game-server', {})

/**
 * Both limits are exclusive: 150 ms is still 'live', 151 to 300 is 'warning', and 301 becomes
 * 'danger.3'.
 */
const latencyColour = (ms: number) => (ms > 300 ? 'danger.3' : ms > 150 ? 'warning' : 'live')

/** How the game server is doing, by its own report. */
export default function VpsEngineHealth() {
  const [isPolling, setIsPolling] = useState(true)
  // Also passed to ServerSign, whose default interval would otherwise go on polling during a
  // pause.
  const pollMs = isPolling && HEALTH_POLL_INTERVAL_MS
  const health = useServerHealth(pollMs)
  const { data: totals } = usePokerTotals()
  const alerts = useAlerts(health)
  // `useWrite` gives the function that sends the restart and a flag that is true while it is under
  // way; `done` and `failed` are the messages for the two outcomes.
  const [restart, isRestarting] = useWrite(sendRestart, {
    done: ['Server restart signal sent', 'Раздачи доигрываются, но не дольше восьми секунд'],
    failed: 'Сервер не перезапущен',
  })

  const isOnline = health.isSuccess
  // The defaults let the figures render before the first report: `toFixed` below would throw on
  // undefined. They fill in for undefined, not for null.
  const { version, uptime = 0, handsPerMinute = 0, cpuUsage = 0, memoryUsage = 0 } = health.data ?? {}
  // Without an answer the latency is 0, which the figure below shows dimmed instead of in a colour
  // that would rate it.
  const latency = isOnline ? health.data.latencyMs : 0
  // The last report of a server that no longer answers says nothing about its tables now.
  const own = isOnline ? health.data : undefined
  // Nothing is sent until the dialog is answered, and a refusal ends here without a message.
  // `restart` is not awaited; its outcome is reported through the messages given to `useWrite`.
  const askAndRestart = async () => {
    const isSure = await confirm({
      title: 'Restart poker engine?',
      text: 'Active hands will be affected.',
      action: 'Restart',
      danger: true,
    })
    if (!isSure) return
    toast.info('Server restart requested...')
    restart()
  }

  // `??` falls back on the totals when the server gives no number, but keeps a reported 0: an
  // answering server with no tables shows 0, even if the totals say otherwise.
  return (
    <Stack gap="lg">
      <SectionHeading
        title={
          <Group gap="sm">
            VPS Poker Engine
            <ServerSign pollMs={pollMs} />
            {version && <Badge variant="outline">v{version}</Badge>}
            <Badge color="gray" title="Отчёт сервера приходит через сайт">
              {health.isFetching ? '...' : 'EDGE'}
            </Badge>
          </Group>
        }
        caption={
          <>
            {GAME_SERVER_HOST} • Latency: {latency}ms
            {health.isError && (
              <Text span inherit c="warning">
                {' '}
                • Проверьте: systemctl status tavrello на VPS
              </Text>
            )}
          </>
        }
      >
        <Button
          variant="default"
          leftSection={isPolling ? <Pause size={18} aria-hidden /> : <Play size={18} aria-hidden />}
          onClick={() => {
            setIsPolling(!isPolling)
            // Runs on pausing as well as on resuming, so either click also asks for one more
            // report.
            health.refetch()
          }}
        >
          {isPolling ? 'Pause' : 'Resume'}
        </Button>
        <ActionIcon aria-label="Обновить" disabled={isRestarting} onClick={() => health.refetch()}>
          <RefreshCw size={18} />
        </ActionIcon>
        <Button
          variant="light"
          color="warning"
          leftSection={<Power size={18} aria-hidden />}
          loading={isRestarting}
          onClick={askAndRestart}
        >
          Restart
        </Button>
      </SectionHeading>
      <Figures
        items={[
          ['Uptime', formatUptime(uptime)],
          ['Active Tables', formatKnown(own?.activeTables ?? totals?.active_tables)],
          ['Players', formatKnown(own?.connectedPlayers ?? totals?.active_players)],
          ['Active Hands', formatKnown(health.data?.activeHands)],
          ['Hands/min', handsPerMinute.toFixed(1)],
          [
            'Latency',
            <Text key="latency" span inherit c={isOnline ? latencyColour(latency) : 'dimmed'}>
              {latency}ms
            </Text>,
          ],
        ]}
      />
      <SimpleGrid cols={{ base: 1, md: 2 }} spacing="md">
        <Usage title="CPU Usage" value={cpuUsage} />
        <Usage title="Memory Usage" value={memoryUsage} />
      </SimpleGrid>
      <SystemAlerts {...alerts} />
    </Stack>
  )
}

/**
 * Exclusive: a usage of 80 keeps the plain colours, 80.1 turns both number and bar to the warning
 * colour. The number is rounded to one decimal for display, but the comparison takes the value as
 * it came.
 */
const HIGH = 80

/**
 * `value` is a percentage from 0 to 100, as the bar's scale expects; the caller passes 0 when the
 * report has no figure.
 */
function Usage({ title, value }: { title: string; value: number }) {
  const colour = value > HIGH ? 'warning' : 'accent'
  return (
    <Card title={title}>
      <Group justify="space-between">
        <Text c="dimmed">Current</Text>
        <Text className="figures" fw={700} c={value > HIGH ? 'warning' : undefined}>
          {value.toFixed(1)}%
        </Text>
      </Group>
      <Progress value={value} color={colour} aria-label={title} />
    </Card>
  )
}
