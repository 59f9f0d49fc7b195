/*
 * Lets the paid places of the selected tournament be edited as a table of percentages and amounts,
 * with the rating points of each place beside them. The rows belong to the rps state: inputs,
 * buttons and templates only call its handlers, and the new rows come back with the next render.
 * The points are not edited but worked out from the rows and the pool on each render.
 */
import { ActionIcon, Button, Group } from '@mantine/core'
import { Plus, Trash2, Trophy } from 'lucide-react'
import { sum } from '@/core/sum.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { DecimalInput } from '@/ui/inputs/DecimalInput.tsx'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { PlainTable } from '@/ui/tables/PlainTable.tsx'
import { formatRubles, formatSigned } from '@/ui/text/format.ts'
import { formatRps } from '../../record/money.ts'
import { TotalShare } from '../../structures/prizes/PrizeShare.tsx'
import { splitPool, totalPrizes } from '../../structures/prizes/prize-structure.ts'
import type { RpsPartProps } from './RpsOverview.tsx'

/** The paid places of the selected tournament. */
export function PayoutSettings({ tournament, rps }: RpsPartProps) {
  // The total is the prize money in rubles, and the pool is the rating points that the places
  // share.
  const { rows, players, total, pool } = rps
  // The table takes the points by index, so the prizes must come in the order of the rows; a row
  // without a prize shows 0.
  const prizes = splitPool(rows, pool)
  // The footer takes its percentage and points from here, but adds up the money from the rows
  // themselves.
  const paid = totalPrizes(prizes)
  // This check comes after the split, so the split also runs with no tournament selected and has
  // to cope with whatever rows and pool there are then.
  if (!tournament)
    return (
      <EmptyState
        icon={Trophy}
        title="Турнир не выбран"
        text="Выберите турнир для настройки призовой структуры"
      />
    )
  // The place number is the React key of a row and also what its updates and its removal go by, so
  // no two rows may share one. An edit sends only the field that was changed; whether the other
  // follows is up to rps. The last row has no delete button, so at least one place remains. The
  // share of paid places is rounded, as 3 of 21 give 14%, and is 0 when there are no players,
  // which avoids dividing by zero.
  return (
    <>
      <SectionHeading
        title="Призовая структура турнира"
        caption="Настройка распределения призового фонда и интеграция с рейтинговой системой"
      />
      <Figures
        items={[
          ['Общий призовой фонд', formatRubles(total)],
          ['Призовых мест', rows.length],
          ['В призах', `${players ? Math.round((100 * rows.length) / players) : 0}%`],
        ]}
      />
      <SectionHeading level={3} title="Структура выплат">
        <Button variant="default" leftSection={<Plus size={18} />} onClick={rps.addPayoutPlace}>
          Добавить место
        </Button>
      </SectionHeading>
      <PlainTable>
        <thead>
          <tr>
            <th>Место</th>
            <th>Процент</th>
            <th>Сумма</th>
            <th data-figure>RPS очки</th>
            <td />
          </tr>
        </thead>
        <tbody>
          {rows.map((row, index) => (
            <tr key={row.place}>
              <td>{row.place}</td>
              <td>
                <DecimalInput
                  aria-label={`Процент, ${row.place} место`}
                  step={0.1}
                  min={0}
                  suffix="%"
                  value={row.percentage}
                  onChange={(percentage) => rps.updatePayoutRow(row.place, { percentage })}
                />
              </td>
              <td>
                <WholeNumberInput
                  aria-label={`Сумма, ${row.place} место`}
                  min={0}
                  suffix=" ₽"
                  value={row.amount}
                  onChange={(amount) => rps.updatePayoutRow(row.place, { amount })}
                />
              </td>
              <td data-figure>{formatSigned(prizes[index]?.rps_points ?? 0)}</td>
              <td>
                {rows.length > 1 && (
                  <ActionIcon
                    color="danger"
                    aria-label={`Удалить ${row.place} место`}
                    onClick={() => rps.removePayoutPlace(row.place)}
                  >
                    <Trash2 size={18} />
                  </ActionIcon>
                )}
              </td>
            </tr>
          ))}
        </tbody>
        <tfoot>
          <tr>
            <td>Итого:</td>
            <td>
              <TotalShare total={paid} />
            </td>
            <td>{formatRubles(sum(rows.map(({ amount }) => amount)))}</td>
            <td data-figure>{formatRps(paid.points)}</td>
            <td />
          </tr>
        </tfoot>
      </PlainTable>
      <SectionHeading level={3} title="Быстрые шаблоны" />
      <Group gap="md">
        <Button variant="default" onClick={rps.applyStandardPayouts}>
          Стандартная структура
        </Button>
        <Button variant="default" onClick={rps.applyTurboPayouts}>
          Турбо (Топ-heavy)
        </Button>
        <Button variant="default" onClick={rps.applyFlatPayouts}>
          Плоская структура
        </Button>
      </Group>
    </>
  )
}
