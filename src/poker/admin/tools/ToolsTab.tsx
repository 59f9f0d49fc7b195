/*
 * Lays out the tools tab: the form for a new player on one side, and on the other quick actions,
 * the state of the engine and a list of features. The quick actions and the engine card each call
 * usePokerTotals for themselves, so no figures are passed down from the page. From medium width on
 * there are two columns, below that one.
 */
import { Badge, Button, List, SimpleGrid, Stack } from '@mantine/core'
import { BrushCleaning, Check, Coins, Plus } from 'lucide-react'
import { useNow } from '@/core/device/use-now.ts'
import { realtimeClient } from '@/core/reading/realtime-client.ts'
import { useInAddress } from '@/core/site/in-address.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Facts } from '@/ui/figures/Facts.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatKnown } from '@/ui/text/format.ts'
import { cleanupStuckHands } from '../actions.ts'
import { ServerSign } from '../monitoring/server/ServerSign.tsx'
import { usePokerTotals } from '../queries.ts'
import { CreatePlayerWithBalance } from './CreatePlayerWithBalance.tsx'

/**
 * A default export, because the list of tabs loads this screen through lazy.
 */
export default function ToolsTab() {
  return (
    <SimpleGrid cols={{ base: 1, md: 2 }} style={{ alignItems: 'start' }}>
      <CreatePlayerWithBalance />
      <Stack gap="md">
        <QuickActions />
        <EngineStatus />
        <Roadmap />
      </Stack>
    </SimpleGrid>
  )
}

function QuickActions() {
  const { data: totals } = usePokerTotals()
  // Two of the buttons only open a dialog by its name, 'credits' or 'table'. These names are a
  // contract with whatever reads the 'dialog' key, so they cannot be changed here alone.
  const dialog = useInAddress('dialog')
  // The cleanup takes effect without a question. Hands, totals and tables are all reloaded, since
  // the number on the button is itself one of the totals.
  const [clean, isCleaning] = useWrite(cleanupStuckHands, {
    done: (count) => `Очищено застрявших рук: ${count}`,
    failed: 'Ошибка при очистке застрявших рук',
    reloads: [['poker hands'], ['poker totals'], ['poker tables']],
  })
  return (
    <Card title="Быстрые действия">
      <Stack gap="sm" align="start">
        <Button
          variant="default"
          leftSection={<BrushCleaning size={18} aria-hidden />}
          loading={isCleaning}
          onClick={clean}
        >
          Очистить застрявшие руки ({formatKnown(totals?.stuck_hands)})
        </Button>
        <Button
          variant="default"
          leftSection={<Coins size={18} aria-hidden />}
          onClick={() => dialog.open('credits')}
        >
          Массовое начисление кредитов
        </Button>
        <Button
          variant="default"
          leftSection={<Plus size={18} aria-hidden />}
          onClick={() => dialog.open('table')}
        >
          Создать новый стол
        </Button>
      </Stack>
    </Card>
  )
}

function EngineStatus() {
  const { data: totals } = usePokerTotals()
  // The value is not used: the hook is here to render the card again as time passes. The
  // connection is read below by a plain call, which would not cause a render when it changes.
  useNow('second')
  const isConnected = realtimeClient.isConnected()
  // The two elements have keys because they sit inside arrays. The badge follows this browser's
  // own connection, while the number of active games comes from the totals.
  return (
    <Card title="Статус движка">
      <Facts
        items={[
          ['Poker Engine', <ServerSign key="engine" />],
          [
            'Realtime Sync',
            <Badge key="sync" color={isConnected ? 'live' : 'danger'}>
              {isConnected ? 'Active' : 'Offline'}
            </Badge>,
          ],
          ['Активных игр', formatKnown(totals?.active_tables)],
        ]}
      />
    </Card>
  )
}

/**
 * Fixed text, not tied to whether a feature works. The strings are also the React keys, so no two
 * may be the same.
 */
const FEATURES = [
  'Мониторинг в реальном времени',
  'Управление кредитами',
  'Массовое начисление',
  'Кик игроков со столов',
  'История рук',
  'Очистка застрявших рук',
  'Реплеер рук',
  'Бан-лист игроков',
  'Экспорт статистики',
]

/**
 * Gives every entry the same check mark, labelled 'Готово' for screen readers.
 */
const Roadmap = () => (
  <Card title="Roadmap функций">
    <List icon={<Check size={18} color="var(--live)" aria-label="Готово" />} spacing="xs">
      {FEATURES.map((feature) => (
        <List.Item key={feature}>{feature}</List.Item>
      ))}
    </List>
  </Card>
)
