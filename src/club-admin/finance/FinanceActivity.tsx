import { Text } from '@mantine/core'
import { CirclePlus, LogIn, type LucideIcon, RefreshCw, UserX } from 'lucide-react'
import { groupBy } from '@/core/group-by.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatDate, formatNumber, formatRubles, formatTime } from '@/ui/text/format.ts'
import { MONEY_COLORS } from './money-colors.ts'
import type {
  FinanceActivityEntry,
  FinanceActivityType,
  TournamentFinanceStats,
} from './tournament-finance.ts'

const MARKS: Record<FinanceActivityType, { icon: LucideIcon; color: string }> = {
  entry: { icon: LogIn, color: MONEY_COLORS.entries },
  reentry: { icon: RefreshCw, color: MONEY_COLORS.reentries },
  addon: { icon: CirclePlus, color: MONEY_COLORS.addons },
  elimination: { icon: UserX, color: 'var(--danger)' },
}

interface FinanceActivityProps {
  /** The latest. */
  events: FinanceActivityEntry[]
  stats: TournamentFinanceStats
}

/** What happened in the tournament, day by day. */
export function FinanceActivity({ events, stats }: FinanceActivityProps) {
  if (!events.length) return <EmptyState title="Нет активности" />
  return (
    <>
      <Figures
        items={[
          ['Входы', stats.totalPlayers],
          ['Реентри', stats.totalReentries],
          ['Аддоны', stats.totalAddons],
          ['Выбывания', stats.eliminatedPlayers],
        ]}
      />
      {events.length < stats.totalEvents && (
        <Text size="sm" c="dimmed">
          Показаны последние {events.length} событий из {formatNumber(stats.totalEvents)}
        </Text>
      )}
      {[...groupBy(events, ({ time }) => formatDate(time))].map(([day, events]) => (
        <section key={day}>
          <SectionHeading level={4} title={day} />
          <RowList rows={events}>
            {({ id, type, player, description, time, amount }) => {
              const { icon: Icon, color } = MARKS[type]
              return (
                <Row
                  key={id}
                  leading={<Icon size={18} color={color} aria-hidden />}
                  title={player}
                  caption={`${description} · ${formatTime(time)}`}
                  figure={amount > 0 && formatRubles(amount)}
                />
              )
            }}
          </RowList>
        </section>
      ))}
    </>
  )
}
