import { CirclePlus, LogIn, type LucideIcon, RefreshCw, UserX } from 'lucide-react'
import { groupBy } from '@/core/group-by.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatDate, formatRubles, formatTime } from '@/ui/text/format.ts'
import { MONEY_COLORS } from './money-colors.ts'
import type { FinanceActivityEntry, FinanceActivityType } from './tournament-finance.ts'

const TYPES: Record<FinanceActivityType, { label: string; icon: LucideIcon; color: string }> = {
  entry: { label: 'Входы', icon: LogIn, color: MONEY_COLORS.entries },
  reentry: { label: 'Реентри', icon: RefreshCw, color: MONEY_COLORS.reentries },
  addon: { label: 'Аддоны', icon: CirclePlus, color: MONEY_COLORS.addons },
  elimination: { label: 'Выбывания', icon: UserX, color: 'var(--danger)' },
}

/** What happened in the tournament, day by day. */
export function FinanceActivity({ events }: { events: FinanceActivityEntry[] }) {
  if (!events.length) return <EmptyState title="Нет активности" />
  return (
    <>
      <Figures
        items={Object.entries(TYPES).map(([type, { label }]) => [
          label,
          events.filter((event) => event.type === type).length,
        ])}
      />
      {[...groupBy(events, ({ time }) => formatDate(time))].map(([day, events]) => (
        <section key={day}>
          <SectionHeading level={4} title={day} />
          <RowList rows={events}>
            {({ id, type, player, description, time, amount }) => {
              const { icon: Icon, color } = TYPES[type]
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
