/*
 * Shows a searchable list of hands and opens one on demand. The search, the day and the opened
 * hand live in the address. Search, day and page go to useFoundHands, whose rows fill the table,
 * and the first of them also carries the total for the pages. The heading promises the latest
 * hands only while there is no search or day and the first page is shown; the empty state likewise
 * tells a fruitless search from a history without hands.
 */
import { Badge, Stack, TextInput } from '@mantine/core'
import dayjs from 'dayjs'
import { Clock, History } from 'lucide-react'
import { useFilterInAddress, useSearchInAddress } from '@/core/site/filter-in-address.ts'
import { useInAddress } from '@/core/site/in-address.ts'
import { toDateKey } from '@/ui/calendar/month.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { PagedList } from '@/ui/lists/PagedList.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { usePage } from '@/ui/lists/use-page.ts'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { DataTable } from '@/ui/tables/DataTable.tsx'
import type { Column } from '@/ui/tables/data-table.ts'
import { formatDayTime, formatNumber } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { OpenedHand } from '../../hands/OpenedHand.tsx'
import { HandPhase, StreetBadge } from '../HandPhase.tsx'
import { GONE_TABLE, PAGE } from '../queries.ts'
import { type FoundHand, useFoundHands } from './queries.ts'

/**
 * The screen is asked before the first return, because a hook must run on each render, also for a
 * hand that doesn't need the result.
 */
function HandState({ hand }: { hand: FoundHand }) {
  // A phone's line has just room for the words.
  const hasSign = !useScreen('phone')
  // The completion time alone decides between a finished hand and one in progress.
  if (hand.completed_at) return <HandPhase hasSign={hasSign} hand={hand} />
  return (
    <Badge variant="filled" color="live" leftSection={hasSign && <Clock size={14} aria-hidden />}>
      В процессе
    </Badge>
  )
}

/**
 * Built once outside the component, so the columns stay the same objects between renders.
 */
const COLUMNS: Column<FoundHand>[] = [
  { id: 'number', heading: '#', cell: ({ hand_number }) => hand_number, isMark: true },
  {
    id: 'table',
    heading: 'Стол',
    // Missing parts are dropped before joining, so a hand outside a tournament shows just its
    // table with no dot after it. A missing table name is replaced by GONE_TABLE, which keeps the
    // first part from vanishing.
    cell: ({ table_name, tournament_name }) =>
      [table_name ?? GONE_TABLE, tournament_name].filter(Boolean).join(' • '),
  },
  { id: 'phase', heading: 'Фаза', cell: ({ phase }) => <StreetBadge street={phase} />, saysItself: true },
  {
    id: 'pot',
    heading: 'Банк',
    // A void hand has no pot: everybody got his chips back.
    cell: ({ pot, is_void }) => (is_void ? '—' : formatNumber(pot)),
    isFigure: true,
    isMain: true,
  },
  {
    id: 'time',
    heading: 'Время',
    cell: ({ created_at }) => formatDayTime(created_at),
    saysItself: true,
  },
  { id: 'state', heading: 'Статус', cell: (hand) => <HandState hand={hand} />, saysItself: true },
]

/** Every hand that was ever played online, to be found again when somebody disputes it. */
export default function HistoryTab() {
  // The field shows typed, while the query and the empty state go by sought.
  const { sought, typed, type } = useSearchInAddress()
  // Clearing the date field passes an empty string on; an empty or missing day means all days to
  // the query.
  const [day, chooseDay] = useFilterInAddress('day')
  const [page, turnTo] = usePage(sought, day)
  // There is no separate count: each row is expected to carry found. An empty result has no first
  // row, so PagedList gets undefined.
  const hands = useFoundHands({ sought, day, page })
  // Shared by the table, which opens a hand by its id, and OpenedHand, which shows it.
  const opened = useInAddress('hand')
  return (
    <Stack gap="md">
      <SectionHeading
        title="История рук"
        caption={sought || day || page > 1 ? undefined : `Последние ${PAGE} раздач на всех столах`}
      >
        <TextInput
          type="date"
          aria-label="День"
          max={toDateKey(dayjs())}
          value={day ?? ''}
          onChange={({ currentTarget }) => chooseDay(currentTarget.value)}
        />
      </SectionHeading>
      <PagedList found={hands.data?.[0]?.found} size={PAGE} page={page} onPage={turnTo}>
        <SearchField
          label="Поиск раздачи"
          placeholder="Номер руки, игрок, стол или турнир"
          value={typed}
          onChange={type}
        />
        <DataTable
          label="История рук"
          rows={hands.data}
          query={hands}
          failed="Не удалось загрузить раздачи"
          columns={COLUMNS}
          onOpen={({ id }) => opened.open(id ?? '')}
          empty={
            sought || day ? (
              <EmptyState
                icon={History}
                title="Раздачи не найдены"
                text="Введите номер руки, имя игрока, стол или турнир, или выберите другой день."
              />
            ) : (
              <EmptyState
                icon={History}
                title="Раздач ещё не было"
                text="Первая появится, когда начнётся игра."
              />
            )
          }
        />
      </PagedList>
      <OpenedHand opened={opened} />
    </Stack>
  )
}
