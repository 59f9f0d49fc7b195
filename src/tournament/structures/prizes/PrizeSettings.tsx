/*
 * Shows the entry and re-entry fees with the chips they buy, above the counts of registrations,
 * re-entries and add-ons and the resulting pool. Fees and counts are worked out here from the
 * loaded data, while the pool and the state of the switch come from the prize table's hook, so
 * nothing is stored in this component itself.
 */
import { Switch, Text } from '@mantine/core'
import { Figures } from '@/ui/figures/Figures.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatNumber, formatRubles } from '@/ui/text/format.ts'
import {
  addonCount,
  type EntryCounters,
  entryFee,
  reentryChips,
  reentryCount,
  reentryFee,
} from '../../record/fields.ts'
import type { PrizeData } from '../queries.ts'
import type { PrizeTableState } from './use-prize-table.ts'

interface PrizeSettingsProps {
  data: PrizeData
  table: PrizeTableState
}

/** What the prize fund is made of, and whether the table follows it. */
export function PrizeSettings({ data, table }: PrizeSettingsProps) {
  const { tournament, registrations } = data
  // Adds one counter up over the registrations: rows with 2, 0 and 1 give 3, and an empty list
  // gives 0.
  const total = (count: (row: EntryCounters) => number) =>
    registrations.reduce((sum, row) => sum + count(row), 0)
  const entry = (fee: number, chips: number) => (
    <>
      {formatRubles(fee)}{' '}
      <Text span c="dimmed" size="sm">
        {formatNumber(chips)} фишек
      </Text>
    </>
  )
  // The switch shows `table.isFollowing`, not the click itself. Turning it on asks for
  // confirmation first, so a refusal leaves it off.
  return (
    <>
      <SectionHeading title="Настройки призового фонда" />
      <Switch
        label="Автоматический расчет при изменениях"
        checked={table.isFollowing}
        disabled={table.isLocked}
        onChange={(event) => table.follow(event.currentTarget.checked)}
      />
      <Figures
        items={[
          ['Орг. взнос', entry(entryFee(tournament), tournament.starting_chips)],
          ['Повторный вход', entry(reentryFee(tournament), reentryChips(tournament))],
        ]}
      />
      <Figures
        items={[
          ['Игроков', registrations.length],
          ['Повт. входы', total(reentryCount)],
          ['Доп. наборы', total(addonCount)],
          ['RPS Фонд', formatNumber(table.pool)],
        ]}
      />
    </>
  )
}
