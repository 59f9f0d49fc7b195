/*
 * Lists tables in a scrolling card, with a sign for the status, a caption about the game, and how
 * many of the seats are taken. A badge marks a table that has a current hand, whatever its status
 * says. The heading counts the same rows that the list draws.
 */
import { Badge, Group, ScrollArea } from '@mantine/core'
import { CircleX, Clock, Pause, Play, Spade, Zap } from 'lucide-react'
import { blindsText } from '@/tournament/clock/levels.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import type { ConsoleTableRow } from '../../queries.ts'

/**
 * The keys are the statuses as stored. A status added here needs nothing else, since Sign looks it
 * up by name.
 */
const SIGNS = {
  playing: { icon: Play, colour: 'var(--live)', label: 'Игра' },
  waiting: { icon: Clock, colour: 'var(--warning)', label: 'Ожидание' },
  paused: { icon: Pause, colour: 'var(--accent)', label: 'Пауза' },
}
/**
 * For every status that SIGNS doesn't have, not just for closed tables.
 */
const OTHER = { icon: CircleX, colour: 'var(--text-quiet)', label: 'Закрыт' }

function Sign({ status }: { status: string }) {
  // The cast only satisfies the type checker: status can be any string, and one without an entry
  // gives undefined, which the fallback replaces.
  const { icon: Icon, colour, label } = SIGNS[status as keyof typeof SIGNS] ?? OTHER
  return <Icon size={20} color={colour} aria-label={label} />
}

/**
 * The name blinds stands for all the other columns of the row, from which blindsText takes what it
 * needs.
 */
function captionOf({ game_type, tournament, ...blinds }: ConsoleTableRow) {
  const about = `${blindsText(blinds)} • ${game_type}`
  return tournament ? `${about} • Турнир «${tournament.name}»` : about
}

export const EngineTables = ({ tables }: { tables: ConsoleTableRow[] }) => (
  <Card title={`Активные столы (${tables.length})`}>
    {tables.length ? (
      <ScrollArea.Autosize mah="26rem">
        <RowList rows={tables}>
          {(table) => (
            <Row
              key={table.id}
              leading={<Sign status={table.status} />}
              title={table.name}
              caption={captionOf(table)}
              figure={
                <Group gap="sm" wrap="nowrap">
                  {table.current_hand_id && (
                    <Badge color="live" leftSection={<Zap size={12} aria-hidden />}>
                      Active
                    </Badge>
                  )}
                  {`${table.seats.length}/${table.max_players}`}
                </Group>
              }
            />
          )}
        </RowList>
      </ScrollArea.Autosize>
    ) : (
      <EmptyState icon={Spade} title="Нет активных столов" text="Создайте стол на вкладке «Столы»." />
    )}
  </Card>
)
