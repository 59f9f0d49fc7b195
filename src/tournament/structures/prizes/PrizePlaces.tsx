/*
 * Shows the prize table of a tournament with the controls to change it. The state lives in
 * `usePrizeTable`; the buttons compute a new list of places from the current one and hand it to
 * `edit`, so nothing is changed in place. While the table is edited, the heading offers places,
 * cancel and save; otherwise it offers recalculation and the start of editing.
 */
import { ActionIcon, Button, Text } from '@mantine/core'
import { Calculator, Minus, Pencil, Plus } from 'lucide-react'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, OF_PLAYERS } from '@/ui/text/format.ts'
import type { PrizeData } from '../queries.ts'
import { PrizeNotices } from './PrizeNotices.tsx'
import { PrizeSettings } from './PrizeSettings.tsx'
import { PrizeTable } from './PrizeTable.tsx'
import { addPrizePlace, removeLastPrizePlace, setPercentage } from './prize-structure.ts'
import { usePrizeTable } from './use-prize-table.ts'

interface PrizePlacesProps {
  data: PrizeData
  /**
   * Decides only whether the settings above the table appear; the buttons in the heading don't
   * depend on it.
   */
  isManaged: boolean
  title: string
  /**
   * Handed on to the table alone; no calculation here uses it.
   */
  revenue: number | undefined
}

/**
 * The number of places stays between one and the number of entrants: with 8 entrants, adding stops
 * at 8 places, and removing stops at 1. Saving is blocked while the table is outdated. Percentages
 * can be typed only during editing, because the table gets no handler otherwise.
 */
export function PrizePlaces({ data, isManaged, title, revenue }: PrizePlacesProps) {
  const table = usePrizeTable(data, () => ['Сохранено', 'Структура призового фонда обновлена'])
  // `pool` goes into each change along with the places, since points follow from a percentage and
  // the pool together.
  const { places, entrants, pool, edit } = table
  return (
    <>
      {isManaged && <PrizeSettings data={data} table={table} />}
      <SectionHeading
        title={title}
        caption={`Призовых мест: ${places.length} из ${counted(entrants, OF_PLAYERS)}`}
      >
        {table.isEdited ? (
          <>
            <ActionIcon
              variant="default"
              title="Удалить последнее место"
              aria-label="Удалить последнее место"
              disabled={places.length <= 1}
              onClick={() => edit(removeLastPrizePlace(places, pool))}
            >
              <Minus size={18} />
            </ActionIcon>
            <ActionIcon
              variant="default"
              title="Добавить призовое место"
              aria-label="Добавить призовое место"
              disabled={places.length >= entrants}
              onClick={() => edit(addPrizePlace(places, pool))}
            >
              <Plus size={18} />
            </ActionIcon>
            <Button variant="default" onClick={table.discard}>
              Отмена
            </Button>
            <Button loading={table.isStoring} disabled={table.isOutdated} onClick={table.save}>
              Сохранить
            </Button>
          </>
        ) : (
          <>
            <Button
              variant="default"
              leftSection={<Calculator size={18} />}
              // It is calculated all the time.
              disabled={table.isFollowing}
              onClick={() => edit(table.usual())}
            >
              Авто-расчет
            </Button>
            <Button variant="default" leftSection={<Pencil size={18} />} onClick={() => edit()}>
              Редактировать
            </Button>
          </>
        )}
      </SectionHeading>
      <PrizeNotices table={table} />
      {places.length > 0 ? (
        <PrizeTable
          places={places}
          entrants={entrants}
          revenue={revenue}
          onPercentage={
            table.isEdited ? (place, typed) => edit(setPercentage(places, place, typed, pool)) : undefined
          }
        />
      ) : (
        <Text c="dimmed">Таблица появится, когда зарегистрируются хотя бы двое игроков.</Text>
      )}
    </>
  )
}
