import { readAllRows } from '@/core/all-rows.ts'
import { backendClient } from '@/core/backend-client.ts'
import { sum } from '@/core/sum.ts'
import { useLiveQuery } from '@/core/use-live-query.ts'
import { Refused, unwrap } from '@/core/write.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { counted, formatSigned, PLAYERS } from '@/ui/format.ts'
import { STARTING_RATING } from '../points.ts'

const PLAYER = 'id, name, elo_rating, games_played, wins, manual_rank, avatar_url'

/** A club's members with the figures they have there; who has none yet is shown with his own. */
async function readMembers(clubId: string) {
  const members = await readAllRows(() =>
    backendClient
      .from('clan_members')
      .select(`player:players(${PLAYER}, club_ratings(elo_rating, games_played, wins))`)
      .eq('clan_id', clubId)
      .eq('player.club_ratings.clan_id', clubId)
      .order('id'),
  )
  return members.map(({ player: { club_ratings, ...player } }) => ({ ...player, ...club_ratings[0] }))
}

const readPlayers = () => readAllRows(() => backendClient.from('players').select(PLAYER).order('id'))

export type RatedPlayer = Awaited<ReturnType<typeof readPlayers>>[number]

const ratedPlayersKey = (clubId?: string) => ['rated players', clubId ?? 'all']

/** Everybody whose rating can be corrected, the highest first: a club's members or, without one, all players. */
export const useRatedPlayers = (clubId?: string) =>
  useLiveQuery<RatedPlayer[]>({
    queryKey: ratedPlayersKey(clubId),
    queryFn: async () =>
      (await (clubId ? readMembers(clubId) : readPlayers())).sort((a, b) => b.elo_rating - a.elo_rating),
    follows: clubId ? [`club:${clubId}:members`, `club:${clubId}:rating`] : 'tournaments:all',
    gatherMs: clubId ? undefined : 10_000,
  })

export const describeRatedPlayers = (players: RatedPlayer[]) => ({
  players: players.length,
  averageRating: players.length
    ? Math.round(sum(players.map((player) => player.elo_rating)) / players.length)
    : 0,
  games: sum(players.map((player) => player.games_played)),
})

/** What goes with these players when they are removed from the system, for the question before it. */
export const countPlayerRecords = (playerIds: string[]) =>
  unwrap(backendClient.rpc('count_player_records', { p_player_ids: playerIds }))

/** An answer of the procedures that say themselves why they refuse. */
function accepted<Answer extends { success: boolean | null; error: string | null }>(
  answer: Answer,
  reason: string,
) {
  if (!answer.success) throw new Refused(answer.error || reason)
  return answer
}

/** Corrections by hand, within a club or over all clubs. Results stay, and ratings counted anew follow from them. */
export function useRatingCorrections(clubId?: string) {
  const reloads = [ratedPlayersKey(clubId)]
  const scope = { p_clan_id: clubId ?? null }

  const [adjustPlayerRating, isAdjusting] = useWrite(
    async ({ id, name, elo_rating }: RatedPlayer, rating: number) => {
      if (clubId) {
        const change = { p_clan_id: clubId, p_player_id: id, p_rating: rating }
        const { error } = await backendClient.rpc('set_club_rating', change)
        if (error) throw error
        return { name, change: rating - (elo_rating || STARTING_RATING) }
      }
      const change = { p_player_id: id, p_new_rating: rating }
      const answer = accepted(
        await unwrap(backendClient.rpc('update_player_rating_safe', change)),
        'Не удалось обновить рейтинг',
      )
      return { name: answer.player_name, change: answer.change ?? 0 }
    },
    {
      done: ({ name, change }) => [
        'Рейтинг обновлен',
        `Рейтинг игрока ${name} изменен на ${formatSigned(change)}`,
      ],
      failed: 'Ошибка обновления',
      reloads,
    },
  )

  /** Without a rank he has the one that he earns. */
  const [assignPlayerRank, isAssigning] = useWrite(
    async (playerId: string, rank: { id: string; name: string } | null) => {
      const change = { p_player_id: playerId, p_rank: rank?.id ?? null }
      const { player_name } = accepted(
        await unwrap(backendClient.rpc('assign_player_rank_safe', change)),
        'Не удалось назначить ранг',
      )
      return rank
        ? `Игроку ${player_name} присвоен ранг "${rank.name}"`
        : `Игроку ${player_name} включен автоматический расчёт ранга`
    },
    { done: (text) => ['Ранг назначен', text], failed: 'Ошибка назначения', reloads },
  )

  const [resetPlayerStats, isResetting] = useWrite(
    (playerId: string) => unwrap(backendClient.rpc('reset_ratings', { p_player_ids: [playerId], ...scope })),
    {
      done: ['Статистика сброшена', 'Статистика игрока сброшена к начальным значениям'],
      failed: 'Ошибка сброса',
      reloads,
    },
  )

  /** One, several or all of them, together or not at all. The head of a club stays in it. */
  const [removePlayers, isRemoving] = useWrite(
    async (players: RatedPlayer[]) => {
      const p_player_ids = players.map((player) => player.id)
      const { data: count, error } = await backendClient.rpc('remove_players', { p_player_ids, ...scope })
      if (error) throw error
      if (!count) throw new Refused(clubId && 'Владельца нельзя исключить из его клуба')
      return { count, name: players.length === 1 ? players[0]?.name : undefined }
    },
    {
      done({ count, name }) {
        if (!name) return ['Игроки удалены', `Удалено ${counted(count, PLAYERS)}`]
        return clubId
          ? ['Игрок удалён из клуба', `Игрок ${name} удалён из клуба (аккаунт сохранён)`]
          : ['Игрок удален', `Игрок ${name} и вся связанная информация удалены из системы`]
      },
      failed: 'Ошибка удаления',
      reloads,
    },
  )

  /** The ratings follow at once. */
  const [saveEditedResult, isSavingResult] = useWrite(
    async (resultId: string, position: number, change: number) => {
      const edited = { p_result_id: resultId, p_position: position, p_elo_change: change }
      const { error } = await backendClient.rpc('correct_game_result', edited)
      if (error) throw error
      return true
    },
    {
      done: ['Результат обновлен', 'Результат турнира успешно изменен'],
      failed: 'Ошибка обновления',
      reloads,
    },
  )

  /** The ratings stay until they are counted again. */
  const [deleteGameResult] = useWrite(
    async (resultId: string) => {
      const { error } = await backendClient.rpc('delete_game_result', { p_result_id: resultId })
      if (error) throw error
      return true
    },
    {
      done: ['Результат удален', 'Запись результата успешно удалена'],
      failed: 'Ошибка удаления',
    },
  )

  return {
    adjustPlayerRating,
    assignPlayerRank,
    resetPlayerStats,
    removePlayers,
    saveEditedResult,
    deleteGameResult,
    isBusy: isAdjusting || isAssigning || isResetting || isRemoving || isSavingResult,
  }
}
