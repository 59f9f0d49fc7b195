/*
 * Hands out two acts on cash tables, changing the status and deleting, which share the one writer
 * that useWriter gives. Each write carries a name built from the table id, the change to expect in
 * the list under TABLES, the words for success and failure, and the queries to reload. A status
 * goes out at once, while a deletion first asks and sends nothing without consent.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import { expectChange } from '@/core/writing/expected-changes.ts'
import { useWriter } from '@/core/writing/use-write.ts'
import { changedRows, unwrap } from '@/core/writing/write.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import type { ConsoleTableRow } from '../queries.ts'
import { TABLE_STATUSES } from './TableStatus.tsx'

const TABLES = ['poker tables']
/**
 * The totals include the number of active tables, which either act can alter, so they are reloaded
 * together with the list.
 */
const RELOADS = [TABLES, ['poker totals']]

/** What administrators do to cash tables; those of a tournament follow the tournament. */
export function useTableActions() {
  const write = useWriter()
  return {
    setTableStatus: ({ id, name, current_hand_id }: ConsoleTableRow, status: 'playing' | 'waiting') =>
      write({
        name: `table status ${id}`,
        content: status,
        // The filter on closed_at lets the update match only a table that is still open. One
        // closed in the meantime matches no row, and changedRows holds the message for that case.
        send: () =>
          changedRows(
            backendClient.from('poker_tables').update({ status }).eq('id', id).is('closed_at', null),
            `Стол «${name}» уже удалён`,
          ),
        expected: [
          expectChange<ConsoleTableRow[]>(TABLES, (tables) =>
            tables.map((table) => (table.id === id ? { ...table, status } : table)),
          ),
        ],
        done: [
          `Статус стола обновлен: ${TABLE_STATUSES[status]}`,
          `«${name}»${status === 'waiting' && current_hand_id ? '. Раздачу, которая идёт, доиграют' : ''}`,
        ],
        failed: 'Ошибка при обновлении статуса',
        reloads: RELOADS,
      }),
    async deletePokerTable({ id, name, seats, current_hand_id }: ConsoleTableRow) {
      const isSure = await confirm({
        title: `Удалить стол «${name}»?`,
        text: seats.length
          ? `За столом: ${seats.map(({ player, stack }) => `${player.name} (${formatNumber(stack)})`).join(', ')}. Раздачу, если она идёт, доиграют, и фишки вернутся в кошельки алмазами.`
          : 'За ним никто не сидит.',
        action: 'Удалить',
        danger: true,
      })
      if (!isSure) return
      write({
        name: `delete table ${id}`,
        send: () => unwrap(backendClient.rpc('delete_poker_table', { p_table_id: id })),
        // With a hand it stays until that is over.
        expected: current_hand_id
          ? []
          : [expectChange<ConsoleTableRow[]>(TABLES, (tables) => tables.filter((table) => table.id !== id))],
        // The wording follows the server's answer and not current_hand_id, because a hand may have
        // begun or ended since the row was read.
        done: ({ is_waiting }) => [is_waiting ? 'Стол удалится после раздачи' : 'Стол удален', name],
        failed: 'Ошибка при удалении стола',
        reloads: RELOADS,
      })
    },
  }
}
