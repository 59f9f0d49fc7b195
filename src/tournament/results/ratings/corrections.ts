import { useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { ownSaves } from '@/core/writing/own-saves.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import type { PlayerStatus } from '@/player/ranks/player-statuses.ts'
import { STARTING_RATING } from '@/player/ratings.ts'
import { CHIPS, counted, formatSigned } from '@/ui/text/format.ts'
import type { StoredResult } from '../queries.ts'
import type { RatedPlayer } from './rated-players.ts'

/** What there is of these players in a club or, without one, everywhere. */
export const countPlayerRecords = (players: readonly RatedPlayer[], clubId?: string) =>
  unwrap(
    backendClient.rpc('count_player_records', {
      p_player_ids: players.map(({ id }) => id),
      p_clan_id: clubId ?? null,
    }),
  )

/** What these players are in online, and would lose with their chips. */
export async function findOnlinePlay(players: readonly string[]): Promise<string[]> {
  const ids = new Set(players)
  const seats = await unwrap(
    backendClient
      .from('poker_table_players')
      .select('player_id, stack, table:poker_tables!inner(name, tournament:online_poker_tournaments(name))'),
  )
  return seats
    .filter(({ player_id }) => ids.has(player_id))
    .map(({ stack, table }) => `«${table.tournament?.name ?? table.name}» (${counted(stack, CHIPS)})`)
}

/** The ratings that were set by hand in a club or, without one, over all clubs, the newest first. */
export const useRatingCorrections = (clubId?: string, playerId?: string) =>
  useQuery({
    queryKey: ['rating corrections', clubId, playerId],
    queryFn: () =>
      unwrap(backendClient.rpc('get_rating_corrections', { p_clan_id: clubId, p_player_id: playerId })),
    staleTime: 0,
  })

/** An answer of the procedures that say themselves why they refuse. */
function accepted<Answer extends { success: boolean | null; error: string | null }>(
  answer: Answer,
  reason: string,
) {
  if (!answer.success) throw new Refused(answer.error || reason)
  return answer
}

/** A rating given by hand in place of the one that is shown; later results are added to it. Answers what to say of it. */
export async function adjustPlayerRating(
  player: RatedPlayer,
  rating: number,
  reason: string,
  clubId?: string,
) {
  const say = (name: string | null, change: number) =>
    `Рейтинг игрока ${name} изменен на ${formatSigned(change)}`
  if (clubId) {
    const change = { p_clan_id: clubId, p_player_id: player.id, p_rating: rating, p_reason: reason }
    await unwrap(backendClient.rpc('set_club_rating', { ...change, p_seen: player.elo_rating }))
    return say(player.name, rating - (player.elo_rating || STARTING_RATING))
  }
  const { player_name, change } = accepted(
    await unwrap(
      backendClient.rpc('update_player_rating_safe', {
        p_player_id: player.id,
        p_new_rating: rating,
        p_reason: reason,
        p_seen: player.elo_rating,
      }),
    ),
    'Не удалось обновить рейтинг',
  )
  return say(player_name, change ?? 0)
}

/** Without a rank the player has the one that he earns. Answers what to say of it. */
export async function assignPlayerRank(playerId: string, rank: PlayerStatus | undefined) {
  const { player_name } = accepted(
    await unwrap(
      backendClient.rpc('assign_player_rank_safe', { p_player_id: playerId, p_rank: rank?.id ?? null }),
    ),
    'Не удалось назначить ранг',
  )
  return rank
    ? `Игроку ${player_name} присвоен ранг "${rank.name}"`
    : `Игроку ${player_name} включен автоматический расчёт ранга`
}

/** `results` is how many the director knows of: one that has come since isn't meant. */
export const resetPlayerStats = (player: RatedPlayer, results: number | null, clubId?: string) =>
  unwrap(
    backendClient.rpc('reset_ratings', {
      p_player_ids: [player.id],
      p_clan_id: clubId ?? null,
      p_results: results ?? undefined,
    }),
  )

/** One, several or all of them. The head of a club stays in it, and its staff unless he removes them. Answers how many have gone. */
export async function removePlayers(p_player_ids: string[], clubId?: string): Promise<number> {
  const count = await unwrap(backendClient.rpc('remove_players', { p_player_ids, p_clan_id: clubId ?? null }))
  if (!count)
    throw new Refused(
      clubId ? 'Владелец остаётся в своём клубе, а сотрудников исключает только он' : 'Игрок уже удалён',
    )
  return count
}

/** What is decided by: where others have corrected one of these results meanwhile, the correction is refused. */
const asSeen = (...results: (StoredResult | undefined)[]) =>
  results.flatMap((result) => {
    if (!result) return []
    const { id, player_id, position, elo_change } = result
    return { id, player_id, position, elo_change }
  })

interface Correction {
  position: number
  change: number
  /** Has the place, and gets the other one with these points. */
  other: StoredResult | undefined
  othersChange: number | undefined
}

/** The ratings follow at once. */
export const saveEditedResult = (
  result: StoredResult,
  { position, change, other, othersChange }: Correction,
) =>
  unwrap(
    backendClient.rpc('correct_game_result', {
      p_result_id: result.id,
      p_position: position,
      p_elo_change: change,
      p_others_change: othersChange,
      p_seen: asSeen(result, other),
    }),
  )

const given = ownSaves<StoredResult>()

/** With the place, the points and the knock-outs. */
export async function giveGameResult(result: StoredResult, player_id: string) {
  const before = given.latestOf(result)
  const gift = { p_result_id: result.id, p_player_id: player_id, p_seen: asSeen(before) }
  await unwrap(backendClient.rpc('give_game_result', gift))
  given.note(before, { ...before, player_id })
}

/** The ratings follow at once, and the player has no place any more. */
export const deleteGameResult = (result: StoredResult) =>
  unwrap(backendClient.rpc('delete_game_result', { p_result_id: result.id, p_seen: asSeen(result) }))
