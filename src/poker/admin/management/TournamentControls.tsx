/*
 * Buttons that act on the tournament as a whole: pausing and resuming, balancing the tables and
 * merging them, next to refresh and the next hand. The three writes built here go through
 * useWrite, which gives each button its handler and its loading state. Balancing and merging
 * choose their message by whether a hand is being played; pausing takes its message from the
 * status.
 */
import { Button } from '@mantine/core'
import { Combine, Pause, Play, Scale } from 'lucide-react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import { RefreshButton } from '@/ui/feedback/RefreshButton.tsx'
import { accepted } from '../../tournaments/actions.ts'
import type { OnlineTournament } from '../../tournaments/queries.ts'
import { NextHand } from '../live-tools/NextHand.tsx'
import type { ConsoleTableRow } from '../queries.ts'

interface TournamentControlsProps {
  tournament: OnlineTournament
  tables: ConsoleTableRow[]
  /** How many are still in. */
  playing: number
  onRefresh: () => unknown
}

/** What is done to the whole tournament. */
export function TournamentControls({ tournament, tables, playing, onRefresh }: TournamentControlsProps) {
  const { id, status, players_per_table } = tournament
  const own = { p_tournament_id: id }
  // One button does both: it resumes from 'paused' and asks for a pause from any other status.
  const isPaused = status === 'paused'
  const [steer, isSteering] = useWrite(
    () =>
      accepted(
        backendClient.rpc('steer_online_tournament', { ...own, p_action: isPaused ? 'resume' : 'pause' }),
      ),
    {
      done: isPaused ? 'Турнир возобновлён' : 'Турнир приостановлен',
      failed: 'Ошибка',
      reloads: [['online tournament', id]],
    },
  )
  /** Players who are in a hand change their seats when it is over. */
  const told = (done: string, later: string) =>
    tables.some(({ current_hand_id }) => current_hand_id) ? later : done
  const [balance, isBalancing] = useWrite(
    async () => {
      // Awaited first, so that a failed call never reaches the success message. The message
      // follows the table rows on this screen, not the answer, and a hand at a single table is
      // enough for the later wording.
      await unwrap(backendClient.rpc('balance_tournament_tables', own))
      return told('Столы сбалансированы', 'Столы сбалансируются после раздачи')
    },
    { done: (text) => text, failed: 'Ошибка балансировки столов' },
  )
  const [merge, isMerging] = useWrite(
    async () => {
      // Both refusals come before the backend call, so a merge that can't work sends nothing.
      if (tables.length < 2) throw new Refused('Стол уже один')
      // One table fewer has to seat everybody. With three tables of six, 12 players fit on the
      // remaining two, while 13 are refused. The room is counted by the tournament's
      // players_per_table, not by the max_players of each table.
      if (playing > (tables.length - 1) * players_per_table)
        throw new Refused('За остальными столами не хватит мест')
      await unwrap(backendClient.rpc('consolidate_tournament_tables', own))
      return told('Столы объединены', 'Столы объединятся после раздачи')
    },
    { done: (text) => text, failed: 'Ошибка объединения столов' },
  )
  // The pause button is filled except in hand-for-hand play, where it takes the plain look of the
  // other buttons.
  return (
    <>
      <NextHand tournament={tournament} />
      <Button
        variant={status === 'hand_for_hand' ? 'default' : 'filled'}
        leftSection={isPaused ? <Play size={18} /> : <Pause size={18} />}
        loading={isSteering}
        onClick={steer}
      >
        {isPaused ? 'Возобновить' : 'Пауза'}
      </Button>
      <RefreshButton onClick={onRefresh} />
      <Button variant="default" leftSection={<Scale size={18} />} loading={isBalancing} onClick={balance}>
        Балансировка столов
      </Button>
      <Button variant="default" leftSection={<Combine size={18} />} loading={isMerging} onClick={merge}>
        Объединить столы
      </Button>
    </>
  )
}
