/*
 * Edits when a tournament starts: a local date and time, plus a city select that shows up while
 * the device's zone or the club's usual zone keeps a different clock from the chosen one. Typing a
 * time also writes the zone in force into the form, so the pair arrives as one change. Picking a
 * city changes the zone alone and leaves the typed time as it is.
 */
import { Select, Stack, TextInput } from '@mantine/core'
import { deviceZone } from '@/core/device/time-zone.ts'
import { haveSameClock, namePlace } from '@/ui/text/place-time.ts'
import { useUsualZone } from '../queries.ts'
import { type FormErrors, type TournamentForm, zoneOf } from './tournament-form.ts'

interface StartFieldsProps {
  form: TournamentForm
  errors: FormErrors
  clubId: string | null
  onChange: (change: Partial<TournamentForm>) => void
}

/** When it begins. By whose clock is only asked where that could be several. */
export function StartFields({ form, errors, clubId, onChange }: StartFieldsProps) {
  const { data: usualZone } = useUsualZone(clubId)
  const chosen = zoneOf(form)
  // Until the usual zone is known, `chosen` stands in for it and the filter drops it again. Device
  // and club may name the same zone, hence the Set around the options below.
  const others = [deviceZone(), usualZone ?? chosen].filter((zone) => !haveSameClock(zone, chosen))
  return (
    <Stack gap="sm">
      <TextInput
        type="datetime-local"
        label="Время начала"
        withAsterisk
        error={errors.start_time}
        value={form.start_time}
        onChange={(event) => onChange({ start_time: event.currentTarget.value, time_zone: chosen })}
      />
      {others.length > 0 && (
        <Select
          label="По времени города"
          description={usualZone && others.includes(usualZone) && `Обычно здесь: ${namePlace(usualZone)}`}
          inputWrapperOrder={['label', 'input', 'description', 'error']}
          allowDeselect={false}
          data={[...new Set([chosen, ...others])].map((zone) => ({ value: zone, label: namePlace(zone) }))}
          value={chosen}
          onChange={(zone) => onChange({ time_zone: zone })}
        />
      )}
    </Stack>
  )
}
