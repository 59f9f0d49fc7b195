import { ActionIcon, Group } from '@mantine/core'
import { Search } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { formatName } from '../../record/formats.ts'
import type { ListedTournament } from '../queries.ts'
import { ClubChoices } from './ClubChoices.tsx'
import { formatsOf, type ScheduleFilter } from './filters.ts'
import classes from './ScheduleFilters.module.css'

interface ScheduleFiltersProps {
  /** All that there is to choose from. */
  tournaments: readonly ListedTournament[]
  /** How many of them the person has entered. */
  mine: number | undefined
  filter: ScheduleFilter
  onChange: (changes: Partial<ScheduleFilter>) => void
  /** How this page calls the formats, where it has words of its own. */
  formatLabels?: Record<string, string>
  search?: ReactNode
  order?: ReactNode
  /** At the end of the first line. */
  children?: ReactNode
}

/** Whoever has opened the search wants to type. */
const focusField = (find: HTMLElement | null) => find?.querySelector('input')?.focus()

/**
 * Whose tournaments, which formats and, where the page tells clubs apart, which club. On a phone the list has to begin
 * in sight, so the search opens when it is asked for.
 */
export function ScheduleFilters(props: ScheduleFiltersProps) {
  const { tournaments, mine, filter, onChange, formatLabels = {}, search, order, children } = props
  const isPhone = useScreen('phone')
  const [isFinding, setIsFinding] = useState(Boolean(filter.sought))
  // Whoever turns his phone upright still sees what he looks for.
  if (!isPhone && isFinding !== Boolean(filter.sought)) setIsFinding(!isFinding)
  const formats = formatsOf(tournaments)
  return (
    <div className={classes.filters}>
      <Group justify="space-between" gap="sm">
        <Choices
          label="Чьи турниры"
          options={[
            { value: 0, label: 'Все турниры' },
            { value: 1, label: mine === undefined ? 'Мои' : `Мои (${formatNumber(mine)})` },
          ]}
          value={Number(filter.isMine)}
          onChange={(value) => onChange({ isMine: value === 1 })}
        />
        {search && (!isPhone || isFinding) && (
          <div className={classes.find} ref={isPhone && !filter.sought ? focusField : undefined}>
            {search}
            {order}
          </div>
        )}
        {children}
      </Group>
      <Group gap="sm" wrap="nowrap">
        {isPhone && search && (
          <ActionIcon
            variant={isFinding ? 'light' : 'default'}
            color={isFinding ? 'accent' : undefined}
            aria-label="Поиск"
            aria-expanded={isFinding}
            onClick={() => {
              setIsFinding(!isFinding)
              if (isFinding) onChange({ sought: '' })
            }}
          >
            <Search size={18} />
          </ActionIcon>
        )}
        {formats.length > 0 && (
          <Choices
            label="Формат"
            options={[
              { value: null, label: 'Все форматы' },
              ...formats.map((value) => ({ value, label: formatLabels[value] ?? formatName(value) })),
            ]}
            value={filter.format}
            onChange={(format) => onChange({ format: format === filter.format ? null : format })}
          />
        )}
      </Group>
      {filter.clubId !== undefined && (
        <ClubChoices
          tournaments={tournaments}
          clubId={filter.clubId}
          onChange={(clubId) => onChange({ clubId })}
        />
      )}
    </div>
  )
}
