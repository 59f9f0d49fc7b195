/*
 * Draws the settings tab: table and player limits, clocks, breaks, and the optional rebuys,
 * add-ons and late registration. The options come from a table that pairs a switch with the number
 * fields it opens, so another option needs an entry there and its fields in the form. Switching an
 * option off only hides its fields; their values stay in the form and are still sent with the
 * record.
 */
import { Select, SimpleGrid, Stack } from '@mantine/core'
import type { ReactNode } from 'react'
import { NumberBox, type TabProps, Tick } from './fields.tsx'
import type { NumberField, SwitchField } from './tournament-form.ts'

/**
 * Shared by the main grid and the grids under the switches, so their columns line up: two on
 * narrow screens, three from `sm` up.
 */
const COLUMNS = { base: 2, sm: 3 }

/**
 * Values are strings for the select; `Number` restores them before they reach the form.
 */
const TABLE_SIZES = [6, 7, 8, 9].map((seats) => ({ value: String(seats), label: `${seats}-max` }))

/** What opens with a switch: its fields, by label. */
const OPTIONS: readonly [
  name: SwitchField,
  label: string,
  fields: readonly [name: NumberField, label: string][],
  note?: string,
][] = [
  [
    'rebuy_enabled',
    'Ребай включен',
    [
      ['rebuy_cost', 'Цена 💎'],
      ['rebuy_chips', 'Фишки'],
      ['rebuy_end_level', 'До уровня'],
    ],
  ],
  [
    'addon_enabled',
    'Аддон включен',
    [
      ['addon_cost', 'Цена 💎'],
      ['addon_chips', 'Фишки'],
      ['addon_level', 'На уровне'],
    ],
    'Игроки видят цену в описании турнира, но купить аддон онлайн нельзя',
  ],
  ['late_registration_enabled', 'Поздняя регистрация', [['late_registration_level', 'До уровня']]],
]

/** How many play, how fast, and what can be bought on the way. */
export function SettingsTab({ form }: TabProps) {
  // A plain function that returns an element, not a component, so the boxes aren't mounted anew at
  // each render. The key is needed where `fields.map` builds a list from it.
  const number = (name: NumberField, label: string, placeholder?: string): ReactNode => (
    <NumberBox key={name} form={form} name={name} label={label} placeholder={placeholder} />
  )
  // A break interval of 0 is kept and means no breaks, whereas an emptied break duration goes back
  // to its usual 300.
  return (
    <>
      <SimpleGrid cols={COLUMNS} verticalSpacing="lg">
        {number('min_players', 'Мин. игроков в турнире')}
        {number('max_players', 'Макс. игроков в турнире')}
        <Select
          label="Игроков за столом"
          allowDeselect={false}
          data={TABLE_SIZES}
          value={String(form.values.players_per_table)}
          onChange={(seats) => form.set({ players_per_table: Number(seats) })}
        />
        {number('level_duration', 'Уровень (сек)')}
        {number('action_time_seconds', 'Время хода (сек)')}
        {number('time_bank_initial', 'Тайм-банк старт')}
        {number('time_bank_per_level', 'Тайм-банк +уровень')}
        {number('break_interval', 'Перерыв каждые N ур.', '0 = нет')}
        {number('break_duration', 'Перерыв (сек)')}
      </SimpleGrid>
      {OPTIONS.map(([name, label, fields, note]) => (
        <Stack key={name} gap="sm">
          <Tick form={form} name={name} label={label} note={note} />
          {form.values[name] && (
            <SimpleGrid cols={COLUMNS}>{fields.map(([field, label]) => number(field, label))}</SimpleGrid>
          )}
        </Stack>
      ))}
    </>
  )
}
