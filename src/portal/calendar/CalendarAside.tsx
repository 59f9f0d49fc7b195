import { CloseButton } from '@mantine/core'
import type { Dayjs } from 'dayjs'
import { CalendarX } from 'lucide-react'
import { useNow } from '@/core/device/use-now.ts'
import { useTranslation } from '@/core/texts/texts.ts'
import { Card } from '@/ui/Card.tsx'
import { Figures } from '@/ui/Figures.tsx'
import { formatNumber, formatRubles } from '@/ui/format.ts'
import { RowList } from '@/ui/RowList.tsx'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { EmptyState, WaitingRows } from '@/ui/States.tsx'
import { type Reading, Unread } from '@/ui/Unread.tsx'
import { CalendarEventCard } from './CalendarEventCard.tsx'
import { describeMonth } from './events.ts'
import type { CalendarClub, CalendarEvent } from './queries.ts'

const NEXT = 6

interface CalendarAsideProps {
  query: Reading & { data?: unknown }
  /** What the filters have left. */
  events: readonly CalendarEvent[]
  month: Dayjs
  day: Dayjs | undefined
  /** Those of the chosen day. */
  ofDay: readonly CalendarEvent[] | undefined
  onDay: (day: Dayjs | undefined) => void
  clubOf: (event: CalendarEvent) => CalendarClub | undefined
}

/** The chosen day or, without one, what comes next; and what the month comes to. */
export function CalendarAside({ query, events, month, day, ofDay, onDay, clubOf }: CalendarAsideProps) {
  const { i18n } = useTranslation()
  const now = useNow()
  const list = ofDay ?? events.filter(({ start_time }) => Date.parse(start_time) >= now).slice(0, NEXT)
  const { tournaments, clubs, days, lowestFee } = describeMonth(events, month)
  return (
    <>
      <SectionHeading
        title={
          day
            ? `${day.toDate().toLocaleDateString(i18n.language, { day: 'numeric', month: 'long' })} (${list.length})`
            : 'Ближайшие'
        }
      >
        {day && <CloseButton onClick={() => onDay(undefined)} />}
      </SectionHeading>
      {!query.data && <Unread query={query} waiting={<WaitingRows count={3} />} />}
      {query.data && !list.length && (
        <EmptyState icon={CalendarX} title={day ? 'Нет турниров в этот день' : 'Нет предстоящих турниров'} />
      )}
      {list.length > 0 && (
        <RowList rows={list}>
          {(event) => <CalendarEventCard key={event.id} event={event} club={clubOf(event)} />}
        </RowList>
      )}
      {query.data && (
        <Card title="Статистика месяца">
          <Figures
            items={[
              ['Турниров', formatNumber(tournaments)],
              ['Клубов', formatNumber(clubs)],
              ['Игровых дней', formatNumber(days)],
              ['Мин. бай-ин', lowestFee === null ? '—' : formatRubles(lowestFee)],
            ]}
          />
        </Card>
      )}
    </>
  )
}
