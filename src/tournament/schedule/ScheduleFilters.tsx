import { Group } from '@mantine/core'
import type { ReactNode } from 'react'
import { Choices } from '@/ui/Choices.tsx'
import { formatName } from '../record/formats.ts'
import { ClubChoices } from './ClubChoices.tsx'
import { formatsOf, type ScheduleFilter } from './filters.ts'
import type { ListedTournament } from './queries.ts'

interface ScheduleFiltersProps {
  /** All that there is to choose from. */
  tournaments: readonly ListedTournament[]
  /** How many of them the person has entered. */
  mine: number
  filter: ScheduleFilter
  onChange: (changes: Partial<ScheduleFilter>) => void
  /** How this page calls the formats, where it has words of its own. */
  formatLabels?: Record<string, string>
  /** Beside the first choice. */
  children?: ReactNode
}

/** Whose tournaments, which formats and, where the page tells clubs apart, which club. */
export function ScheduleFilters(props: ScheduleFiltersProps) {
  const { tournaments, mine, filter, onChange, formatLabels = {}, children } = props
  const formats = formatsOf(tournaments)
  return (
    <>
      <Group justify="space-between" gap="sm">
        <Choices
          label="Чьи турниры"
          options={[
            { value: 0, label: 'Все турниры' },
            { value: 1, label: 'Мои', count: mine },
          ]}
          value={Number(filter.isMine)}
          onChange={(value) => onChange({ isMine: value === 1 })}
        />
        {children}
      </Group>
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
      {filter.clubId !== undefined && (
        <ClubChoices
          tournaments={tournaments}
          clubId={filter.clubId}
          onChange={(clubId) => onChange({ clubId })}
        />
      )}
    </>
  )
}
