/*
 * Loads a tournament's prize data and lets the places and their shares be adjusted before they are
 * stored. The table from usePrizeTable holds the working state: each button and percentage field
 * computes a complete new list of places and hands it to edit, and the screen redraws from
 * table.places. Nothing is written through the save button until something has been edited, and
 * discard is offered only in that state. The switch for automatic calculation goes through
 * table.follow instead.
 */
import { ActionIcon, Button, Group, Switch, Text } from '@mantine/core'
import { Calculator, Pencil, Plus, Save } from 'lucide-react'
import { useState } from 'react'
import { sum } from '@/core/sum.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, OF_PARTICIPANTS } from '@/ui/text/format.ts'
import { addonCount, reentryCount } from '../../record/fields.ts'
import { formatRps } from '../../record/money.ts'
import { PrizeNotices } from '../../structures/prizes/PrizeNotices.tsx'
import { setPercentage } from '../../structures/prizes/prize-structure.ts'
import { usePrizeTable } from '../../structures/prizes/use-prize-table.ts'
import { type PrizeData, usePrizes } from '../../structures/queries.ts'
import classes from './ClubPayouts.module.css'
import { ClubPrizeTable } from './ClubPrizeTable.tsx'

/** How a club's tournament shares its points among the places. */
export default function ClubPayouts({ tournament }: { tournament: { id: string } }) {
  // The key remounts Payouts when the tournament changes, so the percentage editing mode and other
  // local state are not carried over to the next one.
  return (
    <QueryState query={usePrizes(tournament.id)} failed="Не удалось загрузить призовые места">
      {(data) => <Payouts key={tournament.id} data={data} />}
    </QueryState>
  )
}

/**
 * Word forms for one, few and many, in that order: 1 призовое место, 3 призовых места, 5 призовых
 * мест.
 */
const PAID_PLACES = ['призовое место', 'призовых места', 'призовых мест'] as const

function Payouts({ data }: { data: PrizeData }) {
  // The callback words the message by the number of places: 3 gives a title plus the counted
  // places, while 0 gives the single line saying that places are calculated automatically again.
  const table = usePrizeTable(data, (count) =>
    count ? ['Структура RPS сохранена', counted(count, PAID_PLACES)] : 'Места снова рассчитываются сами',
  )
  // Governs only whether percentages can be typed. Leaving this mode neither saves nor discards,
  // since the edited places live in table.
  const [editsShares, setEditsShares] = useState(false)
  // Adding stops once places.length reaches entrants: with 6 entrants and 6 places the plus button
  // is off. Adding and removing both ask table.usual for a full list of the new length, so they
  // replace typed percentages rather than extend or trim them. Typing one share goes through
  // setPercentage, which also needs the pool.
  const { places, entrants, pool, edit } = table
  const { registrations } = data
  return (
    <section className={classes.payouts}>
      <Card
        title="Фонд RPS баллов"
        actions={
          <Switch
            label="Авторасчёт"
            checked={table.isFollowing}
            disabled={table.isLocked}
            onChange={(event) => table.follow(event.currentTarget.checked)}
          />
        }
      >
        <Figures
          items={[
            ['Участники', registrations.length],
            ['Re-entry', sum(registrations.map(reentryCount))],
            ['Доп. наборы', sum(registrations.map(addonCount))],
            ['Общий фонд RPS', formatRps(pool)],
          ]}
        />
        <Text size="sm" c="dimmed">
          Фонд RPS баллов формируется согласно pool-based системе. Баллы распределяются только среди призеров.
        </Text>
      </Card>
      <Card
        title="Распределение RPS баллов"
        caption={`Призовых мест: ${places.length} из ${counted(registrations.length, OF_PARTICIPANTS)}`}
        actions={
          <>
            <ActionIcon
              variant="default"
              title="Добавить призовое место"
              aria-label="Добавить призовое место"
              disabled={places.length >= entrants}
              onClick={() => edit(table.usual(places.length + 1))}
            >
              <Plus size={18} />
            </ActionIcon>
            <ActionIcon
              variant="default"
              title="Пересчитать"
              aria-label="Пересчитать"
              onClick={() => edit(table.usual())}
            >
              <Calculator size={18} />
            </ActionIcon>
          </>
        }
      >
        <PrizeNotices table={table} />
        {places.length ? (
          <>
            <ClubPrizeTable
              places={places}
              onPercentage={
                editsShares ? (place, typed) => edit(setPercentage(places, place, typed, pool)) : undefined
              }
              onRemove={() => edit(table.usual(places.length - 1))}
            />
            <Group>
              <Button
                variant="default"
                leftSection={<Pencil size={18} />}
                onClick={() => setEditsShares(!editsShares)}
              >
                {editsShares ? 'Завершить редактирование' : 'Редактировать %'}
              </Button>
              {table.isEdited && (
                <Button variant="default" onClick={table.discard}>
                  Отмена
                </Button>
              )}
              <Button
                leftSection={<Save size={18} />}
                loading={table.isStoring}
                disabled={!table.isEdited || table.isOutdated}
                onClick={table.save}
              >
                Сохранить структуру
              </Button>
            </Group>
          </>
        ) : (
          <Text c="dimmed">Нужно минимум 2 участника для формирования призового фонда</Text>
        )}
      </Card>
    </section>
  )
}
