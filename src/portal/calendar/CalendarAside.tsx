/*
 * Lists tournaments beside the month grid and sums up the shown month below them. The list is
 * either that of the chosen day or the next ones to come, and the heading, the notices and the
 * close button follow from which of the two it is. Turning the month and clearing the day go back
 * to the caller through `onTurn` and `onDay`. The statistics come from the same filtered events
 * but ignore the chosen day.
 */
import { Button, CloseButton } from '@mantine/core'
import type { Dayjs } from 'dayjs'
import { CalendarSearch, CalendarX } from 'lucide-react'
import type { Ref } from 'react'
import { useNow } from '@/core/device/use-now.ts'
import { useTranslation } from '@/core/texts/texts.ts'
import { isToCome } from '@/tournament/record/play-order.ts'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatNumber, formatRubles } from '@/ui/text/format.ts'
import { CalendarEventCard } from './CalendarEventCard.tsx'
import { describeMonth } from './events.ts'
import type { CalendarClub, CalendarEvent } from './queries.ts'

/**
 * The most tournaments listed while no day is chosen.
 */
const NEXT = 6

interface CalendarAsideProps {
  /**
   * False until the month's events are there. The count, the "nothing here" notice and the
   * statistics wait for it, since an empty list would otherwise pass for a real answer.
   */
  isRead: boolean
  /** What the filters have left. */
  events: readonly CalendarEvent[]
  month: Dayjs
  onTurn: (month: Dayjs) => void
  /**
   * May lie outside the shown month. With a day in March chosen and May shown, the difference is
   * two months, so its events may not have been read: the panel then offers a way back instead of
   * claiming that the day is empty.
   */
  day: Dayjs | undefined
  /** Those of the chosen day. */
  ofDay: readonly CalendarEvent[] | undefined
  onDay: (day: Dayjs | undefined) => void
  clubOf: (event: CalendarEvent) => CalendarClub | undefined
  headingRef: Ref<HTMLDivElement>
}

/** The chosen day or, without one, what comes next; and what the month comes to. */
export function CalendarAside(props: CalendarAsideProps) {
  const { isRead, events, month, onTurn, day, ofDay, onDay, clubOf, headingRef } = props
  const { i18n } = useTranslation()
  const now = useNow()
  // `??` matters here: a chosen day without events gives an empty list, which must stay empty and
  // not turn into the upcoming ones. Cutting off after the filter relies on `events` standing in
  // order of time, so that the first ones are the nearest.
  const list = ofDay ?? events.filter((event) => isToCome(event, now)).slice(0, NEXT)
  // Follows the filters, as `events` is already narrowed. `lowestFee` is null when there is
  // nothing to compare and is shown as a dash, while a fee of 0 is shown as a price.
  const { tournaments, clubs, days, lowestFee } = describeMonth(events, month)
  // The months beside the shown one are read, too.
  const isFarAway = Boolean(day && Math.abs(month.diff(day.startOf('month'), 'month')) > 1)
  // Undefined without a day, which also switches the heading to the upcoming list.
  const dayName = day?.toDate().toLocaleDateString(i18n.language, { day: 'numeric', month: 'long' })
  return (
    <>
      <div ref={headingRef}>
        <SectionHeading
          title={dayName ? `${dayName}${isRead && !isFarAway ? ` (${list.length})` : ''}` : 'Ближайшие'}
        >
          {day && (
            <CloseButton size={44} iconSize={20} aria-label="Все дни" onClick={() => onDay(undefined)} />
          )}
        </SectionHeading>
      </div>
      {!isRead && <WaitingRows count={3} />}
      {day && isFarAway && (
        <EmptyState icon={CalendarSearch} title="Этот день в другом месяце">
          <Button variant="default" onClick={() => onTurn(day)}>
            Вернуться к нему
          </Button>
        </EmptyState>
      )}
      {isRead && !list.length && !isFarAway && (
        <EmptyState icon={CalendarX} title={day ? 'Нет турниров в этот день' : 'Нет предстоящих турниров'} />
      )}
      {list.length > 0 && (
        <RowList rows={list}>
          {(event) => <CalendarEventCard key={event.id} event={event} club={clubOf(event)} />}
        </RowList>
      )}
      {isRead && (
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
