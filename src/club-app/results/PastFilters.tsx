/*
 * Offers two controls for one value, a month or a day, so choosing in one replaces what was chosen
 * in the other.
 */
import { Button, Group, Stack, TextInput } from '@mantine/core'
import dayjs from 'dayjs'
import { useFinishedMonths } from '@/tournament/results/public/queries.ts'
import { toDateKey } from '@/ui/calendar/month.ts'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { isDay } from './past-period.ts'

interface PastFiltersProps {
  clubId: string
  /** The month or day that was chosen. */
  chosen: string | null
  /**
   * Null clears the choice.
   */
  onChange: (period: string | null) => void
}

/** One month among those with a tournament, or one day. */
export function PastFilters({ clubId, chosen, onChange }: PastFiltersProps) {
  // Until the months are read there are none to choose from, but the date field works already.
  const { data: months = [] } = useFinishedMonths(clubId)
  // Choosing the selected month again clears it. The date field takes only a full day, so isDay
  // keeps a chosen month out of it and leaves it blank; its latest selectable day is today.
  return (
    <Stack gap="md">
      <Choices<string | null>
        label="Месяц"
        options={months.map((value) => ({ value, label: dayjs(value).format('MMMM YYYY') }))}
        value={chosen}
        onChange={(month) => onChange(month === chosen ? null : month)}
      />
      <Group gap="md" align="flex-end">
        <TextInput
          type="date"
          label="Дата"
          max={toDateKey(dayjs())}
          value={(isDay(chosen) && chosen) || ''}
          onChange={({ currentTarget: { value } }) => onChange(value)}
        />
        {chosen && (
          <Button variant="subtle" color="gray" onClick={() => onChange(null)}>
            Сбросить фильтры
          </Button>
        )}
      </Group>
    </Stack>
  )
}
