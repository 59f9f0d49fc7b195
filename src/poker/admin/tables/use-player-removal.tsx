/*
 * Asks an administrator to confirm and then has the server take a player from a table. The
 * question spells out what happens to the chips, which differs between tournament and cash tables,
 * and the message afterwards depends on whether the server still waits for a hand to end.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import { useWriter } from '@/core/writing/use-write.ts'
import { unwrap } from '@/core/writing/write.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import type { ConsoleSeatRow, ConsoleTableRow } from '../queries.ts'

/** Takes somebody from his table, after a question. */
export function usePlayerRemoval() {
  const write = useWriter()
  return async function removeSeatedPlayer(
    table: ConsoleTableRow,
    { id, player_id, player, stack }: ConsoleSeatRow,
  ) {
    // Begins both endings of the question. At a tournament table the chips are lost and the player
    // gets a finishing place; at a cash table they go back to his wallet.
    const chips = `Его фишки (${formatNumber(stack)})`
    const isSure = await confirm({
      title: 'Удалить игрока со стола?',
      text: (
        <>
          Игрок <b>{player.name}</b> будет удален со стола <b>{table.name}</b>
          {table.tournament && ` турнира «${table.tournament.name}»`}.{' '}
          {table.tournament_id
            ? `${chips} будут потеряны, и он займёт в турнире место, на котором вылетел.`
            : `${chips} вернутся в его кошелёк алмазами.`}{' '}
          Раздачу, если она идёт, он доиграет.
        </>
      ),
      action: 'Удалить',
      danger: true,
    })
    if (!isSure) return
    // The write is named by the seat's id, whereas the server finds the player by table and player
    // id. It is not awaited, so the promise of removeSeatedPlayer settles before the outcome is
    // known.
    write({
      name: `remove ${id}`,
      send: () =>
        unwrap(backendClient.rpc('remove_poker_player', { p_table_id: table.id, p_player_id: player_id })),
      // With is_waiting the player is still seated until the hand is over, so the message must not
      // say that he is gone.
      done: ({ is_waiting }) =>
        is_waiting
          ? `Игрок ${player.name} уйдёт со стола ${table.name} после раздачи`
          : `Игрок ${player.name} удален со стола ${table.name}`,
      failed: 'Ошибка при удалении игрока со стола',
      reloads: [['poker tables']],
    })
  }
}
