/*
 * Draws the first tab of the creation dialog: name, description, format, start time and costs. The
 * tab holds no values of its own; each input reads from and writes to the form it is given, so
 * switching tabs loses nothing. Picking a start time also turns on `auto_start`, but clearing the
 * time leaves that switch as it is. The guaranteed prize pool is the same form field as on the
 * prizes tab, so a change in one place shows in the other.
 */
import { Select, Textarea, TextInput } from '@mantine/core'
import { formatRps } from '@/tournament/record/money.ts'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { pointsFor } from '../../../tournaments/prizes.ts'
import { NumberBox, type TabProps, Tick } from './fields.tsx'

/**
 * The chosen `value` is stored in the record unchanged, so it must be a format the database knows;
 * only the labels are free to change.
 */
const FORMATS = [
  { value: 'freezeout', label: 'Freezeout (без ребаев)' },
  { value: 'rebuy', label: 'Rebuy (с ребаями)' },
  { value: 'knockout', label: 'Knockout (с нокаутами)' },
  { value: 'pko', label: 'PKO (Progressive Knockout)' },
  { value: 'bounty', label: 'Bounty (с баунти)' },
  { value: 'satellite', label: 'Satellite (на билеты)' },
]

/** What the tournament is, when it begins and what it costs. */
export function BasicTab({ form }: TabProps) {
  // Below, false is turned into undefined because React would write `data-autofocus="false"`, and
  // the mere presence of the attribute is enough to draw the focus.
  const hasKeyboard = useScreen('tablet')
  return (
    <>
      <TextInput
        label="Название турнира"
        placeholder="Вечерний турнир 💎"
        // On a phone the keyboard would cover the rest.
        data-autofocus={hasKeyboard || undefined}
        {...form.field('name')}
      />
      <Textarea
        label="Описание"
        placeholder="Описание турнира..."
        autosize
        minRows={2}
        {...form.field('description')}
      />
      <FieldRow least="15rem">
        <Select
          label="Формат турнира"
          allowDeselect={false}
          data={FORMATS}
          {...form.field('tournament_format')}
        />
        <TextInput
          type="datetime-local"
          label="Планируемый старт"
          value={form.values.scheduled_start_at}
          onChange={({ currentTarget: { value } }) =>
            form.set({ scheduled_start_at: value, ...(value && { auto_start: true }) })
          }
        />
      </FieldRow>
      <Tick
        form={form}
        name="auto_start"
        label="Авто-старт"
        note="Турнир начнётся автоматически по времени при достаточном кол-ве игроков"
      />
      <FieldRow>
        <NumberBox
          form={form}
          name="buy_in"
          label="Buy-in (алмазы)"
          note={`= ${formatRps(pointsFor(form.values.buy_in))}`}
        />
        <NumberBox form={form} name="starting_chips" label="Стартовые фишки" />
        <NumberBox form={form} name="guaranteed_prize_pool" label="Гарант. призовой 💎" />
      </FieldRow>
      <Tick
        form={form}
        name="auto_start"
        label="Автостарт при минимуме игроков"
        note="Турнир начнется автоматически"
      />
    </>
  )
}
