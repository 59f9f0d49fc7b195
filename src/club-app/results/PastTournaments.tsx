/*
 * Finds a club's finished tournaments by text and period and shows them in growing portions.
 * Search text and period live in the address, while the limit and the open filter panel are local
 * state. The one period value feeds two controls: the usual periods, and PastFilters for a month
 * or day. A second query without filters supplies the total against which the matches are counted.
 */
import { Button, Group, Stack, Text } from '@mantine/core'
import { CalendarSearch, Trophy } from 'lucide-react'
import { useState } from 'react'
import { withMore } from '@/core/backend/all-rows.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { useFilterInAddress, useSearchInAddress } from '@/core/site/filter-in-address.ts'
import { RATING_PERIODS, type RatingPeriod } from '@/player/leaderboard/periods.ts'
import { FinishedTournaments } from '@/tournament/results/public/FinishedTournaments.tsx'
import { useFinishedList } from '@/tournament/results/public/queries.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { counted, formatNumber } from '@/ui/text/format.ts'
import { CLUB_RESULT_FORMAT_LABELS } from '../tournaments/format-labels.ts'
import { PastFilters } from './PastFilters.tsx'
import { pastSpan } from './past-period.ts'

/**
 * The first limit. Asking for more raises it through withMore, so the query reads a longer list
 * from the start and does not append a page.
 */
const PAGE = 30
/**
 * Genitive forms, because the number follows «из»: 1 and 21 take the first, 5 takes the last.
 */
const OF_TOURNAMENTS = ['турнира', 'турниров', 'турниров'] as const

interface PastTournamentsProps {
  clubId: string
  onPlayerClick: (id: string) => void
}

/** A club's finished tournaments, to be sought by name, by player and by day. */
export function PastTournaments({ clubId, onPlayerClick }: PastTournamentsProps) {
  // The field shows `typed` while the query uses `sought`, so the two must not be swapped.
  const { sought, typed, type } = useSearchInAddress()
  const [period, choosePeriod] = useFilterInAddress('period')
  const [limit, setLimit] = useState(PAGE)
  // The period is turned into bounds by the backend's clock, not the device's, so a wrong local
  // clock does not shift them.
  const query = useFinishedList({ clubId, sought, ...pastSpan(period, new Date(backendNow())), limit })
  // One row is enough, as only its `found` is used.
  const all = useFinishedList({ clubId, limit: 1 })
  // The number of matches is carried on the rows, so an empty result has nowhere to read it from
  // and counts as 0. It also decides whether more can be asked for: with 74 found and 30 shown the
  // button handler is passed, with all 74 shown it is not.
  const found = query.data?.[0]?.found ?? 0
  // No period in the address means `all`, and choosing `all` writes null back, so the default
  // never has to stand there. A value outside the usual periods gives null here.
  const usual = RATING_PERIODS.find(({ value }) => value === (period ?? 'all'))?.value ?? null
  // The rest of the split: a month or day is passed to PastFilters, a usual period is not. At most
  // one of the two controls therefore shows a selection.
  const chosen = usual ? null : period
  // Evaluated on the first render only: an address that already holds a month or day starts with
  // the panel open. Closing it later keeps the filter, and the button stays highlighted as long as
  // something is chosen.
  const [isOpen, setIsOpen] = useState(Boolean(chosen))
  return (
    <Stack gap="md">
      <SearchField
        label="Поиск по результатам"
        placeholder="Поиск по турниру или игроку..."
        value={typed}
        onChange={type}
      />
      <Group justify="space-between" gap="sm">
        <Choices<RatingPeriod | null>
          label="Период"
          options={[...RATING_PERIODS]}
          value={usual}
          onChange={(value) => choosePeriod(value === 'all' ? null : value)}
        />
        <Button
          variant={isOpen || chosen ? 'light' : 'default'}
          aria-expanded={isOpen}
          leftSection={<CalendarSearch size={18} />}
          onClick={() => setIsOpen(!isOpen)}
        >
          Фильтры
        </Button>
      </Group>
      {isOpen && <PastFilters clubId={clubId} chosen={chosen} onChange={choosePeriod} />}
      {query.data && all.data && (
        <Text size="sm" c="dimmed" className="figures">
          {formatNumber(found)} из {counted(all.data[0]?.found ?? 0, OF_TOURNAMENTS)}
        </Text>
      )}
      <QueryState
        query={query}
        waiting={<WaitingRows />}
        empty={
          <EmptyState
            icon={Trophy}
            title="Нет результатов"
            text={sought ? 'Попробуйте изменить поисковый запрос' : 'Они появятся после первого турнира'}
          />
        }
      >
        {(tournaments) => (
          <FinishedTournaments
            tournaments={tournaments}
            hidesClub
            formatLabels={CLUB_RESULT_FORMAT_LABELS}
            onPlayerClick={onPlayerClick}
            onMore={found > tournaments.length ? () => setLimit(withMore(limit)) : undefined}
            isReading={query.isPlaceholderData}
          />
        )}
      </QueryState>
    </Stack>
  )
}
