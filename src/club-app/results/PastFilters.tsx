import { Button, Group, Stack, TextInput } from '@mantine/core'
import dayjs from 'dayjs'
import { useFinishedMonths } from '@/tournament/results/public/queries.ts'
import { Choices } from '@/ui/Choices.tsx'
import type { PastPeriod } from './past-period.ts'

interface PastFiltersProps {
  clubId: string
  period: PastPeriod
  onChange: (period: PastPeriod) => void
}

const nameOf = (month: string) => dayjs(month).format('MMMM YYYY')

/** One month among those with a tournament, or one day. */
export function PastFilters({ clubId, period, onChange }: PastFiltersProps) {
  const { data: months = [] } = useFinishedMonths(clubId)
  const month = period.kind === 'month of' ? period.value : null
  const day = period.kind === 'day' ? period.value : ''
  const handleMonth = (value: string) =>
    onChange(value === month ? { kind: 'all' } : { kind: 'month of', value })
  return (
    <Stack gap="md">
      <Choices<string | null>
        label="Месяц"
        options={months.map((value) => ({ value, label: nameOf(value) }))}
        value={month}
        onChange={(value) => value && handleMonth(value)}
      />
      <Group gap="md" align="flex-end">
        <TextInput
          type="date"
          label="Дата"
          max={dayjs().format('YYYY-MM-DD')}
          value={day}
          onChange={({ currentTarget: { value } }) =>
            onChange(value ? { kind: 'day', value } : { kind: 'all' })
          }
        />
        {(month || day) && (
          <Button variant="subtle" color="gray" onClick={() => onChange({ kind: 'all' })}>
            Сбросить фильтры
          </Button>
        )}
      </Group>
    </Stack>
  )
}
