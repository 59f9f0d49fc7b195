/*
 * Draws the prizes tab: how many top places win entries to offline tournaments, the guaranteed
 * pool, and an explanation of how prizes are worked out. Only the select and the number box change
 * the form. The rest is derived from the form's values and from the shared prize tables, so the
 * text follows those tables when they change.
 */
import { List, Select, Text } from '@mantine/core'
import { formatRps } from '@/tournament/record/money.ts'
import { Facts } from '@/ui/figures/Facts.tsx'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, formatNumber } from '@/ui/text/format.ts'
import {
  DIAMONDS_A_POINT,
  formatBounty,
  SHARES,
  TICKET_ENTRIES,
  ticketsFor,
} from '../../../tournaments/prizes.ts'
import { NumberBox, type TabProps } from './fields.tsx'

/**
 * Mantine's select works with strings, so the numbers are written as strings here and turned back
 * with `Number` when one is chosen.
 */
const TOPS = [1, 2, 3, 4, 5, 6].map((places) => ({
  value: String(places),
  label: places === 1 ? 'Топ-1 (только победитель)' : `Топ-${places}`,
}))

/** How many places are paid, by the number of entrants. */
const PAID_PLACES = SHARES.map(([least, shares], index) => {
  // `SHARES` runs from the largest field to the smallest, so the entry before this one begins
  // where this one ends. The first entry has none before it and is open upwards.
  const above = SHARES[index - 1]?.[0]
  // If one entry began at 20 and the next at 10, they would read "20+" and "10-19". The list is
  // reversed at the end so that small fields come first.
  const field = above ? `${least}-${above - 1}` : `${least}+`
  const places = counted(shares.length, ['призовое место', 'места', 'мест'])
  return `${field} игроков: ${places} (${shares.map((share) => `${share}%`).join(' / ')})`
}).toReversed()

/** What the first places win. */
export function PrizesTab({ form }: TabProps) {
  // `top` feeds the select, the list of entries by place and the "Топ-N" line, so all three change
  // together.
  const { tickets_for_top: top, buy_in } = form.values
  // When this comes back empty, the bounty row is left out instead of being shown without a value.
  const bounty = formatBounty(form.values)
  return (
    <>
      <FieldRow least="15rem">
        <Select
          label="Входы для топ N мест"
          allowDeselect={false}
          data={TOPS}
          value={String(top)}
          onChange={(places) => form.set({ tickets_for_top: Number(places) })}
        />
        <NumberBox form={form} name="guaranteed_prize_pool" label="Гарантированный призовой фонд 💎" />
      </FieldRow>
      <Card title="Структура входов на офлайн">
        <Facts
          items={ticketsFor(top).map((entries, index) => [
            `${index + 1} место`,
            counted(entries, TICKET_ENTRIES),
          ])}
        />
        <Text c="dimmed">Каждый вход = 1 участие в любом офлайн турнире. Входы действительны 90 дней.</Text>
      </Card>
      <Card title="Автоматическая система призов">
        <Facts
          items={[
            ['Валюта входа', `Алмазы (${formatNumber(buy_in)} 💎)`],
            ...(bounty ? [['Баунти', bounty] as const] : []),
            ['Призы за места', 'Алмазы и RPS очки (автоматически)'],
            ['Расчёт RPS очков', `${DIAMONDS_A_POINT} 💎 приза = ${formatRps(1)}`],
            [`Топ-${top} получают`, 'Входы на офлайн турниры'],
          ]}
        />
        <Text>
          <b>Автоматический расчёт:</b> Призовая структура (% фонда за каждое место) автоматически
          рассчитывается при старте турнира в зависимости от количества участников:
        </Text>
        <List>
          {PAID_PLACES.map((line) => (
            <List.Item key={line}>{line}</List.Item>
          ))}
        </List>
        <Text c="dimmed">Денежных выплат нет. Алмазы на деньги не меняются. Легальный формат.</Text>
      </Card>
    </>
  )
}
