import { Button, Group, SegmentedControl, Stack } from '@mantine/core'
import dayjs, { type Dayjs } from 'dayjs'
import { CalendarDays, LayoutList, Trophy } from 'lucide-react'
import { useState } from 'react'
import { useOwnPlayer } from '@/player/own-player.ts'
import { CardGrid } from '@/ui/CardGrid.tsx'
import { Choices } from '@/ui/Choices.tsx'
import { Figures } from '@/ui/Figures.tsx'
import { counted, formatNumber, TOURNAMENTS } from '@/ui/format.ts'
import { LiveDot } from '@/ui/LiveDot.tsx'
import { MonthGrid } from '@/ui/MonthGrid.tsx'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { EmptyState } from '@/ui/States.tsx'
import { useScreen } from '@/ui/use-screen.ts'
import { formatName } from '../record/formats.ts'
import { isLive } from '../record/statuses.ts'
import { countEntrants, filterTournaments, formatsOf, groupByState, onDay } from './filters.ts'
import { usePlayerRegistrations } from './player-registrations.ts'
import type { ListedTournament } from './queries.ts'
import { TournamentCard } from './TournamentCard.tsx'

interface TournamentListProps {
  tournaments: readonly ListedTournament[]
  onOpen: (tournament: ListedTournament) => void
  /** On a club's own page everybody knows whose tournaments they are. */
  hidesClub?: boolean
  /** How this page calls the formats, where it has words of its own. */
  formatLabels?: Record<string, string>
  /** Lets the calendar be turned to other months. */
  canTurn?: boolean
}

/** A schedule to choose from: all or one's own, by format, as cards or in a month. */
export function TournamentList(props: TournamentListProps) {
  const { tournaments, onOpen, hidesClub, formatLabels = {}, canTurn } = props
  const { data: player } = useOwnPlayer()
  const { data: entries = [] } = usePlayerRegistrations(player?.id ?? '')
  const own = new Set(entries.map(({ tournament_id }) => tournament_id))
  const [isMine, setIsMine] = useState(false)
  const [format, setFormat] = useState<string | null>(null)
  const [isCalendar, setIsCalendar] = useState(false)
  const isWide = useScreen('desktop')

  const shown = filterTournaments(tournaments, { isMine, format }, own)
  const formats = formatsOf(tournaments)
  const mine = tournaments.filter(({ id }) => own.has(id)).length
  const cards = (rows: readonly ListedTournament[]) => (
    <CardGrid items={rows}>
      {(tournament) => (
        <TournamentCard
          tournament={tournament}
          hidesClub={hidesClub}
          formatLabels={formatLabels}
          onClick={() => onOpen(tournament)}
        />
      )}
    </CardGrid>
  )
  return (
    <Stack gap="lg">
      <Figures
        isPlain={!isWide}
        items={[
          ['Всего', formatNumber(tournaments.length)],
          ['Live', formatNumber(shown.filter(({ status }) => isLive(status)).length)],
          ['Игроков', formatNumber(countEntrants(shown))],
          ['Мои', formatNumber(mine)],
        ]}
      />
      <Group justify="space-between" gap="sm">
        <Choices
          label="Чьи турниры"
          options={[
            { value: 0, label: 'Все турниры' },
            { value: 1, label: 'Мои', count: mine },
          ]}
          value={Number(isMine)}
          onChange={(value) => setIsMine(value === 1)}
        />
        <SegmentedControl
          aria-label="Вид"
          value={isCalendar ? 'calendar' : 'list'}
          onChange={(view) => setIsCalendar(view === 'calendar')}
          data={[
            { value: 'list', label: <LayoutList size={18} aria-label="Список" /> },
            { value: 'calendar', label: <CalendarDays size={18} aria-label="Календарь" /> },
          ]}
        />
      </Group>
      {formats.length > 0 && (
        <Choices
          label="Формат"
          options={[
            { value: null, label: 'Все форматы' },
            ...formats.map((value) => ({ value, label: formatLabels[value] ?? formatName(value) })),
          ]}
          value={format}
          onChange={(value) => setFormat(value === format ? null : value)}
        />
      )}
      {isCalendar && <TournamentMonth tournaments={shown} canTurn={canTurn} cards={cards} />}
      {!isCalendar &&
        groupByState(shown).map(({ title, rows, isLive }) => (
          <Stack key={title} component="section" gap="md">
            <SectionHeading
              title={
                <>
                  {isLive && <LiveDot />} {title}
                </>
              }
            />
            {cards(rows)}
          </Stack>
        ))}
      {!isCalendar && !shown.length && (
        <EmptyState
          icon={Trophy}
          title={isMine ? 'Вы не записаны ни на один турнир' : 'Нет активных турниров'}
          text={isMine ? 'Запишитесь на турнир из списка' : 'Следите за обновлениями'}
        >
          {isMine && <Button onClick={() => setIsMine(false)}>Смотреть все турниры</Button>}
        </EmptyState>
      )}
    </Stack>
  )
}

interface TournamentMonthProps {
  tournaments: readonly ListedTournament[]
  canTurn?: boolean
  cards: (rows: readonly ListedTournament[]) => React.ReactNode
}

function TournamentMonth({ tournaments, canTurn, cards }: TournamentMonthProps) {
  const [month, setMonth] = useState(() => dayjs().startOf('month'))
  const [day, setDay] = useState<Dayjs>()
  const chosen = day ? onDay(tournaments, day) : []
  return (
    <Stack gap="lg">
      <MonthGrid
        month={month}
        onTurn={canTurn ? setMonth : undefined}
        selected={day}
        onSelect={setDay}
        marksOf={(date) => {
          const here = onDay(tournaments, date)
          if (!here.length) return undefined
          return {
            about: counted(here.length, TOURNAMENTS),
            hint: here.map(({ name }) => name).join('\n'),
            marks: '•',
          }
        }}
      />
      {day && (
        <>
          <SectionHeading title={`${day.format('D MMMM')} (${chosen.length})`} />
          {chosen.length ? cards(chosen) : <EmptyState title="Нет турниров в этот день" />}
        </>
      )}
    </Stack>
  )
}
