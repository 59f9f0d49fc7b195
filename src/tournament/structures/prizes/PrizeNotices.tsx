import { Alert, Button, Text } from '@mantine/core'
import { OutdatedNotice } from '../OutdatedNotice.tsx'
import type { PrizeTableState } from './use-prize-table.ts'

/** What a director has to know before he saves. */
export const PrizeNotices = ({ table }: { table: PrizeTableState }) => (
  <>
    {table.isOutdated && (
      <OutdatedNotice title="Призовые места изменил другой директор" onLoad={table.reload}>
        Ваши проценты пока на экране; сохранить их поверх его таблицы нельзя.
      </OutdatedNotice>
    )}
    {table.isOver && (table.isEdited || !table.isCounted) && (
      <Alert color="warning">
        <Text mb="sm">Турнир завершён: очки игроков изменятся, только когда вы пересчитаете рейтинги.</Text>
        <Button
          variant="default"
          disabled={table.isEdited}
          title={table.isEdited ? 'Сначала сохраните таблицу' : undefined}
          loading={table.isCounting}
          onClick={table.recount}
        >
          Пересчитать рейтинги
        </Button>
      </Alert>
    )}
  </>
)
