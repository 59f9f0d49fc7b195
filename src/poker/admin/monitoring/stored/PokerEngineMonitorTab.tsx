/*
 * Draws one stored reading of the engine as figures, two lists and a table of completed hands.
 * useEngine brings all of it except the server's sign, which asks the server itself. One switch,
 * isAutomatic, governs both: it decides whether the reading follows changes and whether the sign
 * polls. The buttons can also read again by hand, or clear stuck hands and then reload what that
 * changes.
 */
import { Button, Group, SimpleGrid, Stack } from '@mantine/core'
import { BrushCleaning, Pause, Play } from 'lucide-react'
import { useState } from 'react'
import { sum } from '@/core/sum.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { RefreshButton } from '@/ui/feedback/RefreshButton.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { counted, formatClockTime } from '@/ui/text/format.ts'
import { cleanupStuckHands } from '../../actions.ts'
import { HEALTH_POLL_INTERVAL_MS } from '../server/health.ts'
import { ServerSign } from '../server/ServerSign.tsx'
import { CompletedHands, OpenHands } from './EngineHands.tsx'
import { EngineTables } from './EngineTables.tsx'
import { averageLength } from './hand-length.ts'
import { useEngine } from './queries.ts'

/** Tables and hands as the game server has stored them. */
export default function PokerEngineMonitorTab() {
  // Switched off, useEngine follows no subjects, and ServerSign gets false instead of an interval.
  const [isAutomatic, setIsAutomatic] = useState(true)
  const engine = useEngine(isAutomatic)
  // The totals are reloaded as well because they hold the number of stuck hands, from which
  // useAlerts makes its warning.
  const [clean, isCleaning] = useWrite(cleanupStuckHands, {
    // Russian needs three forms after a number, in the order of 1, 2 and 5.
    done: (count) => `Очищено: ${counted(count, ['зависшая рука', 'зависшие руки', 'зависших рук'])}`,
    failed: 'Ошибка очистки',
    reloads: [['poker engine'], ['poker totals']],
  })
  const buttons = (
    <Group gap="sm">
      <RefreshButton isBusy={engine.isLoading} onClick={() => engine.refetch()} />
      <Button
        variant={isAutomatic ? 'light' : 'default'}
        leftSection={isAutomatic ? <Pause size={18} aria-hidden /> : <Play size={18} aria-hidden />}
        aria-pressed={isAutomatic}
        onClick={() => {
          setIsAutomatic(!isAutomatic)
          // Read at once in both directions: switched on, the screen catches up with what it
          // missed, and switched off, it stops at a fresh state.
          engine.refetch()
        }}
      >
        Авто-обновление
      </Button>
      <Button
        variant="light"
        color="warning"
        leftSection={<BrushCleaning size={18} aria-hidden />}
        loading={isCleaning}
        onClick={clean}
      >
        Очистить зависшие
      </Button>
    </Group>
  )
  // Open hands are counted from the rows read, so the figure ends at the 50 that readEngine asks
  // for, and the average covers at most the 20 latest completed hands.
  return (
    <Stack gap="lg">
      <QueryState query={engine}>
        {({ tables, open, completed }) => (
          <>
            <Figures
              items={[
                ['Столов', `${tables.filter(({ status }) => status === 'playing').length}/${tables.length}`],
                ['Игроков', sum(tables.map(({ seats }) => seats.length))],
                ['Активных рук', open.length],
                ['Ср. длит. руки', `${averageLength(completed)}s`],
                ['WebSocket', <ServerSign key="server" pollMs={isAutomatic && HEALTH_POLL_INTERVAL_MS} />],
                ['Обновлено', formatClockTime(engine.dataUpdatedAt)],
              ]}
            />
            {buttons}
            <SimpleGrid cols={{ base: 1, md: 2 }} spacing="md">
              <EngineTables tables={tables} />
              <OpenHands hands={open} />
            </SimpleGrid>
            <CompletedHands hands={completed} />
          </>
        )}
      </QueryState>
    </Stack>
  )
}
