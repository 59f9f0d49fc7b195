/*
 * Lists a tournament's latest events under their days, with counts by kind above them. The events
 * may be just the tail of a longer history, whose full length comes separately as total. Counts,
 * day groups and rows are all made from the events passed in, and total serves only the note that
 * some are not shown.
 */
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
import type { FinanceActivityEntry, FinanceActivityType } from './tournament-finance.ts'

/**
 * A Record over the event type, so a new kind of event doesn't compile until it has an icon and a
 * color here. The money kinds take their colors from MONEY_COLORS, as the charts do.
 */
const MARKS: Record<FinanceActivityType, { icon: LucideIcon; color: string }> = {
  entry: { icon: LogIn, color: MONEY_COLORS.entries },
  reentry: { icon: RefreshCw, color: MONEY_COLORS.reentries },
  addon: { icon: CirclePlus, color: MONEY_COLORS.addons },
  elimination: { icon: UserX, color: 'var(--danger)' },
}

interface FinanceActivityProps {
  /** The latest. */
  events: FinanceActivityEntry[]
  /** How many there were. */
  total: number
}

/** What happened in the tournament, day by day. */
export function FinanceActivity({ events, total }: FinanceActivityProps) {
  // Returns before the figures, so an empty list gives one message and not four zeros.
  if (!events.length) return <EmptyState title="Нет активности" />
  // Counts among the events passed in: with 50 shown out of 120, the four figures add up to 50,
  // not 120.
  const count = (kind: FinanceActivityType) => events.filter(({ type }) => type === kind).length
  return (
    <>
      <Figures
        items={[
          ['Входы', count('entry')],
          ['Реентри', count('reentry')],
          ['Аддоны', count('addon')],
          ['Выбывания', count('elimination')],
        ]}
      />
      {events.length < total && (
        <Text size="sm" c="dimmed">
          Показаны последние {events.length} событий из {formatNumber(total)}
        </Text>
      )}
      {[...groupBy(events, ({ time }) => formatDate(time))].map(([day, events]) => (
        <section key={day}>
          <SectionHeading level={4} title={day} />
          <RowList rows={events}>
            {({ id, type, player, description, time, amount }) => {
              // Renamed with a capital because JSX takes a lower-case tag for an HTML element. An
              // amount of 0, which brings no money, leaves the row's figure out.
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
