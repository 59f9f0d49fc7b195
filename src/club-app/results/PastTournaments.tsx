import { Button, Group, Stack, Text } from '@mantine/core'
import { useDebouncedValue } from '@mantine/hooks'
import { CalendarSearch, Trophy } from 'lucide-react'
import { useState } from 'react'
import { RATING_PERIODS, type RatingPeriod } from '@/player/leaderboard/periods.ts'
import { FinishedTournaments } from '@/tournament/results/public/FinishedTournaments.tsx'
import { useFinishedList } from '@/tournament/results/public/queries.ts'
import { Choices } from '@/ui/Choices.tsx'
import { formatNumber } from '@/ui/format.ts'
import { QueryState } from '@/ui/QueryState.tsx'
import { SearchField } from '@/ui/SearchField.tsx'
import { EmptyState, WaitingRows } from '@/ui/States.tsx'
import { CLUB_RESULT_FORMAT_LABELS } from '../tournaments/format-labels.ts'
import { PastFilters } from './PastFilters.tsx'
import { type PastPeriod, pastSpan } from './past-period.ts'

const PAGE = 30

interface PastTournamentsProps {
  clubId: string
  onPlayerClick: (id: string) => void
}

/** A club's finished tournaments, to be sought by name, by player and by day. */
export function PastTournaments({ clubId, onPlayerClick }: PastTournamentsProps) {
  const [typed, setTyped] = useState('')
  const [sought] = useDebouncedValue(typed, 250)
  const [period, setPeriod] = useState<PastPeriod>({ kind: 'all' })
  const [isOpen, setIsOpen] = useState(false)
  const [limit, setLimit] = useState(PAGE)
  const query = useFinishedList({ clubId, sought, ...pastSpan(period), limit })
  const all = useFinishedList({ clubId, limit: 1 })
  const isCustom = period.kind === 'month of' || period.kind === 'day'
  return (
    <Stack gap="md">
      <SearchField
        label="Поиск по результатам"
        placeholder="Поиск по турниру или игроку..."
        value={typed}
        onChange={setTyped}
      />
      <Group justify="space-between" gap="sm">
        <Choices<RatingPeriod | null>
          label="Период"
          options={[...RATING_PERIODS]}
          value={isCustom ? null : (period.kind as RatingPeriod)}
          onChange={(kind) => kind && setPeriod({ kind })}
        />
        <Button
          variant={isOpen || isCustom ? 'light' : 'default'}
          aria-expanded={isOpen}
          leftSection={<CalendarSearch size={18} />}
          onClick={() => setIsOpen(!isOpen)}
        >
          Фильтры
        </Button>
      </Group>
      {isOpen && <PastFilters clubId={clubId} period={period} onChange={setPeriod} />}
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
        {(tournaments) => {
          const found = tournaments[0]?.found ?? 0
          return (
            <>
              <Text size="sm" c="dimmed" className="figures">
                {formatNumber(found)} из {formatNumber(all.data?.[0]?.found)} турниров
              </Text>
              <FinishedTournaments
                tournaments={tournaments}
                hidesClub
                formatLabels={CLUB_RESULT_FORMAT_LABELS}
                onPlayerClick={onPlayerClick}
                onMore={found > tournaments.length ? () => setLimit(limit + PAGE) : undefined}
                isReading={query.isPlaceholderData}
              />
            </>
          )
        }}
      </QueryState>
    </Stack>
  )
}
