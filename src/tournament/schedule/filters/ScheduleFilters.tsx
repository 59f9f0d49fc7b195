import { Group } from '@mantine/core'
import type { ReactNode } from 'react'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { formatName } from '../../record/formats.ts'
import type { ListedTournament } from '../queries.ts'
import { ClubChoices } from './ClubChoices.tsx'
import { clubsOf, formatsOf, type ScheduleFilter } from './filters.ts'
import { MoreFilters } from './MoreFilters.tsx'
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

/**
 * Whose tournaments, which formats and, where the page tells clubs apart, which club. On a phone the list has to begin
 * in sight: what is rarely chosen waits behind a button.
 */
export function ScheduleFilters(props: ScheduleFiltersProps) {
  const { tournaments, mine, filter, onChange, formatLabels = {}, search, order, children } = props
  const isPhone = useScreen('phone')
  const formats = formatsOf(tournaments)
  const hasClubs = filter.clubId !== undefined && clubsOf(tournaments).length > 1
  const whose = (
    <Choices
      label="Чьи турниры"
      options={[
        { value: 0, label: 'Все турниры' },
        { value: 1, label: 'Мои', count: mine },
      ]}
      value={Number(filter.isMine)}
      onChange={(value) => onChange({ isMine: value === 1 })}
    />
  )
  const more = (
    <>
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
      {hasClubs && (
        <ClubChoices
          tournaments={tournaments}
          clubId={filter.clubId ?? null}
          onChange={(clubId) => onChange({ clubId })}
        />
      )}
    </>
  )
  if (isPhone)
    return (
      <>
        {search}
        <Group justify="space-between" gap="sm">
          {whose}
          <Group gap="sm" wrap="nowrap">
            {children}
            {(order || hasClubs || formats.length > 1) && (
              <MoreFilters chosen={[filter.format, filter.clubId].filter(Boolean).length}>
                {order}
                {more}
              </MoreFilters>
            )}
          </Group>
        </Group>
      </>
    )
  return (
    <>
      <Group justify="space-between" gap="sm">
        {whose}
        {search && (
          <div className={classes.find}>
            {search}
            {order}
          </div>
        )}
        {children}
      </Group>
      {more}
    </>
  )
}
