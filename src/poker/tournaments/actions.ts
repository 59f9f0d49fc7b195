/*
 * Enters a player into an online tournament and takes him out again. A request can fail in two
 * ways, by an error of the request or by an answer with `success: false`; `insist` turns the
 * second into a thrown Refused, so callers go on only after a success. Leaving asks for
 * confirmation before anything is sent.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import { forgetDeedsOf } from '@/core/backend/same-deed.ts'
import { bookOnce } from '@/core/writing/book-once.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import type { TournamentStatus } from './online-entry.ts'
import { ownEntriesKey, TOURNAMENTS_KEY } from './queries.ts'

interface Answer {
  success: boolean
  error: string | null
}

function insist<T extends Answer>(answer: T) {
  if (!answer.success) throw new Refused(answer.error ?? undefined)
  return answer
}

/**
 * For requests made directly; `unwrap` comes first, since there is no answer to look at until the
 * request itself has worked.
 */
export const accepted = async <T extends Answer>(request: PromiseLike<{ data: T | null; error: unknown }>) =>
  insist(await unwrap(request))

const idsOf = (tournamentId: string, playerId: string) => ({
  p_tournament_id: tournamentId,
  p_player_id: playerId,
})

/** The name of the table where somebody sits down who comes late; null before the start. */
export async function enterTournament(
  { id, status }: { id: string; status: TournamentStatus },
  playerId: string,
): Promise<string | null> {
  const ids = idsOf(id, playerId)
  // Any status but 'registration' counts as coming late; whether that is still allowed is left to
  // the answer.
  if (status === 'registration') {
    insist(await bookOnce('enter_online_tournament', ids))
    return null
  }
  return insist(await bookOnce('late_register_tournament_player', ids)).table_name
}

/** Before the start only; what was paid comes back. */
export function useLeaveTournament(playerId: string) {
  const [leave, isLeaving] = useWrite(
    async ({ id, name }: { id: string; name: string }) => {
      // A refusal throws here, so the next line runs only once he is really out.
      await accepted(backendClient.rpc('leave_online_tournament', idsOf(id, playerId)))
      forgetDeedsOf(id)
      return name
    },
    { done: (name) => ['Регистрация отменена', name], reloads: [ownEntriesKey(playerId), TOURNAMENTS_KEY] },
  )
  const ask = async (tournament: { id: string; name: string; buy_in: number }) => {
    // False for a free tournament, which `|| ''` below keeps out of the text; with a buy-in of 500
    // the sentence about the refund is added.
    const returned =
      tournament.buy_in > 0 && ` Взнос ${formatNumber(tournament.buy_in)} 💎 вернётся в кошелёк.`
    const isSure = await confirm({
      title: 'Отменить регистрацию?',
      text: `Ваше место в «${tournament.name}» достанется другому игроку.${returned || ''}`,
      action: 'Отменить регистрацию',
      refusal: 'Остаться',
      danger: true,
    })
    if (isSure) await leave(tournament)
  }
  // `as const` makes it a pair, so that each caller gets the right type for either part.
  return [ask, isLeaving] as const
}
