/*
 * Holds what players do about their own place: enter, queue up, leave the queue, or cancel an
 * entry. Each deed is a write run through `useWrite`, which gets the words for success and the
 * keys of the readings to reload. Refusals are thrown as `Refused` with a text for the player, and
 * the two deeds that give a place up ask for confirmation first.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { forgetDeedsOf } from '@/core/backend/same-deed.ts'
import { sendAdminPush } from '@/core/notifications/admin-push.ts'
import { USER_CLUB_KEY } from '@/core/session/club-role.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import type { Player } from '@/player/own-player.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { tournamentQueue } from '../seating/queue.ts'
import { hasRunOut } from './own-places.ts'
import { type PlayerEntry, playerEntriesKey } from './player-entries.ts'
import { PUBLISHED_KEY, queuePlacesKey } from './queries.ts'

interface Tournament {
  id: string
  name: string
  clan_id: string | null
}

/**
 * Keys are the backend's exact wording; a changed letter there would let the English text through
 * to the player.
 */
const REFUSALS: Record<string, string> = {
  'Tournament is full': 'Турнир заполнен',
  'Already registered': 'Вы уже зарегистрированы',
}

async function register(tournament: Tournament, player: Player) {
  const { success, error } = await unwrap(
    backendClient.rpc('register_tournament_safe', {
      p_tournament_id: tournament.id,
      p_player_id: player.id,
    }),
  )
  // A known error is translated, an unknown one is shown as it came, and a missing one becomes the
  // general text.
  if (!success) throw new Refused(REFUSALS[error ?? ''] ?? error ?? 'Ошибка регистрации')
  // Comes after the refusal check, so only a real entry is announced. It isn't awaited: the
  // player's success doesn't wait for the notice.
  sendAdminPush(
    { clubId: tournament.clan_id },
    {
      event: 'new_registration',
      tournamentName: tournament.name,
      playerName: player.name,
      tournamentId: tournament.id,
    },
  )
  return true
}

async function queueUp(tournament: Tournament, player: Player) {
  const answer = await tournamentQueue.joinQueue(tournament.id, player.id)
  // The queue reports a refusal in its answer; throwing turns it into a failed write like the
  // others.
  if ('error' in answer) throw new Refused(answer.error)
  return answer.position
}

const askToLeaveQueue = ({ name }: Tournament) =>
  confirm({
    title: 'Выйти из очереди?',
    text: `Ваше место в очереди на «${name}» достанется следующему игроку.`,
    action: 'Выйти из очереди',
    refusal: 'Остаться',
    danger: true,
  })

/** What a player does about his place in a tournament, in the same words on every page. */
export function useOwnEntryActions(tournament: Tournament, player: Player | undefined) {
  const isWide = useScreen('desktop')
  const id = player?.id ?? ''
  // An entry or a queue place shows in several readings, so all of these are renewed together.
  const reloads = [playerEntriesKey(id), queuePlacesKey(id), PUBLISHED_KEY, USER_CLUB_KEY]
  // Without a player the deed is refused before any request leaves.
  const asPlayer = <T>(act: (tournament: Tournament, player: Player) => Promise<T>) =>
    player ? act(tournament, player) : Promise.reject(new Refused('Войдите в систему'))

  const [enter, isEntering] = useWrite(() => asPlayer(register), {
    done: [`Вы успешно зарегистрированы${isWide ? '' : ' на турнир'}!`, tournament.name],
    reloads,
  })
  const [joinQueue, isJoining] = useWrite(() => asPlayer(queueUp), {
    done: (position) => [`Вы в очереди! Позиция №${position}`, tournament.name],
    reloads,
  })
  const [leaveQueue, isLeaving] = useWrite(
    async () => {
      // On a no, nothing is sent and `false` comes back, for which `done` gives no message.
      const isSure = await askToLeaveQueue(tournament)
      if (isSure) await tournamentQueue.leaveQueue(tournament.id, id)
      return isSure
    },
    { done: (hasLeft) => (hasLeft ? ['Вы вышли из очереди', tournament.name] : undefined), reloads },
  )
  return { enter, joinQueue, leaveQueue, isBusy: isEntering || isJoining || isLeaving }
}

type OwnEntry = Pick<PlayerEntry, 'id'> & {
  ticket?: PlayerEntry['ticket']
  ticket_id?: string | null
  tournament: { name: string }
  /** He sits in a game that others have entered him in. */
  isInPlay?: boolean
}

/**
 * Without a ticket this yields undefined, which the caller filters out of its sentence. Expiry is
 * measured against `backendNow()`.
 */
const tellTicket = (ticket: OwnEntry['ticket']) =>
  ticket &&
  (hasRunOut(ticket, backendNow()) ? 'Срок билета истёк: вход пропадёт.' : 'Вход вернётся на ваш билет.')

/**
 * In play, the chips stay in the game and only the director can bring the player back, so the
 * wording differs and the ticket isn't mentioned.
 */
const askToCancel = ({ tournament: { name }, isInPlay, ticket }: OwnEntry) =>
  confirm({
    title: isInPlay ? 'Вы не играете?' : 'Отменить регистрацию?',
    text: isInPlay
      ? `Вы выбудете из «${name}», ваши фишки останутся в игре. Вернуть вас сможет директор.`
      : [`Ваше место в «${name}» достанется другому игроку.`, tellTicket(ticket)].filter(Boolean).join(' '),
    action: isInPlay ? 'Я не играю' : 'Отменить регистрацию',
    refusal: 'Остаться',
    danger: true,
  })

/** Asks first: the player's place goes to the next in the queue. */
export function useCancelEntry(playerId: string) {
  const [cancel, isCancelling] = useWrite(
    async (entry: OwnEntry) => {
      // A missing `isInPlay` is sent as a plain `false`.
      const asked = { p_registration_id: entry.id, p_plays: Boolean(entry.isInPlay) }
      await unwrap(backendClient.rpc('remove_tournament_registration', asked))
      // Reached only once the removal went through; a failed one leaves the ticket's remembered
      // deeds alone.
      if (entry.ticket_id) forgetDeedsOf(entry.ticket_id)
      return entry
    },
    {
      done: ({ isInPlay, tournament }) =>
        isInPlay ? ['Вы выбыли из турнира', tournament.name] : 'Регистрация отменена',
      failed: 'Не удалось отменить регистрацию',
      reloads: [playerEntriesKey(playerId)],
    },
  )
  // The question comes before the write starts; a no resolves to `false` without calling `cancel`.
  return [async (entry: OwnEntry) => (await askToCancel(entry)) && cancel(entry), isCancelling] as const
}
