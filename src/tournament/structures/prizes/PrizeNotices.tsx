import { Alert } from '@mantine/core'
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
    {table.isOver && table.isEdited && (
      <Alert color="warning">
        Турнир завершён: очки игроков изменятся, только когда вы пересчитаете рейтинги.
      </Alert>
    )}
  </>
)
