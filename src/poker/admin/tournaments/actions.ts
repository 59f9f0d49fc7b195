/*
 * Carries out what administrators do with a held tournament: start, pause, resume, next level,
 * end, hand out tickets and remove. The plain functions send one request each and throw a refusal
 * when the act can't be done, while the hook wraps them with questions, busy state and messages. A
 * press may first ask, then goes through the shared `act` helper to the writer, which is told to
 * reload the held tournaments. Everything works from the tournament row given to the hook, so its
 * checks are as old as that row.
 */
import { useMutationState } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { bookOnce } from '@/core/writing/book-once.ts'
import type { Messages } from '@/core/writing/messages.ts'
import { useWriter } from '@/core/writing/use-write.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { counted, PARTICIPANTS } from '@/ui/text/format.ts'
import { accepted } from '../../tournaments/actions.ts'
import { TICKET_ENTRIES, ticketsFor } from '../../tournaments/prizes.ts'
import { askToStart } from './ask-to-start.ts'
import { HELD_TOURNAMENTS, type HeldTournament } from './queries.ts'

/**
 * The forms go by number: one, a few, many. After "для" the last two happen to be the same word,
 * yet `counted` still needs all three.
 */
const WINNERS = ['победителя', 'победителей', 'победителей'] as const

const DEFAULT_PLACES = 3

const steer = (id: string, action: 'pause' | 'resume' | 'end') =>
  accepted(backendClient.rpc('steer_online_tournament', { p_tournament_id: id, p_action: action }))

/**
 * Checks the row's own numbers before anything is sent: 1 entrant with a minimum of 2 is refused
 * here, while 2 of 2 goes to the server.
 */
async function start({ id, entry_count, min_players }: HeldTournament) {
  if (entry_count < min_players) throw new Refused(`Минимум ${counted(min_players, PARTICIPANTS)}`)
  return accepted(backendClient.rpc('start_online_tournament_with_seating', { p_tournament_id: id }))
}

async function advance({ id, current_level }: HeldTournament) {
  // Sends the level this row showed along with the id. A null level becomes undefined, so the
  // argument is left out of the JSON instead of being sent as null.
  const seen = { p_tournament_id: id, p_seen: current_level ?? undefined }
  const { level } = await bookOnce('advance_online_tournament_level', seen)
  // An answer without a level counts as a refusal, so the success message below can rely on having
  // a number.
  if (!level) throw new Refused('Турнир уже не идёт')
  return level
}

const issueTickets = ({ id, tickets_for_top }: HeldTournament) => {
  // Null and 0 both fall back to 3 places. The same number goes into the request and into
  // `ticketsFor`, which keeps the list of entries in step with the places it is meant for.
  const places = tickets_for_top || DEFAULT_PLACES
  return unwrap(
    backendClient.rpc('issue_offline_tickets_for_winners', {
      p_tournament_id: id,
      p_top_positions: places,
      p_entries_per_position: ticketsFor(places),
    }),
  )
}

type Act = 'start' | 'pause' | 'resume' | 'advance' | 'end' | 'issueTickets' | 'remove'

/** What administrators do with a whole tournament, one thing after another. */
export function useTournamentActs(tournament: HeldTournament) {
  const { id, name, buy_in, entry_count, scheduled_start_at } = tournament
  const write = useWriter()
  // Names of all writes still pending in the shared mutation cache, also those begun by another
  // component. The busy check works only while the writer puts `name` first in the mutation key.
  const running = useMutationState({
    filters: { status: 'pending' },
    select: ({ options }) => options.mutationKey?.[0],
  })
  const nameOf = (act: Act) => `${act} online tournament ${id}`
  // Every act on one tournament shares the line `id`, whereas the name also holds the act. So
  // `isBusyWith('pause')` stays false while the same tournament is being ended.
  const act = <T>(act: Act, send: () => Promise<T>, messages: Messages<T>) =>
    write({ name: nameOf(act), line: id, send, reloads: [HELD_TOURNAMENTS], ...messages })
  return {
    isBusyWith: (act: Act) => running.includes(nameOf(act)),
    // Too few entrants skip the question but not the write: `start(tournament)`, the function
    // above and not this method, then throws its refusal inside the writer. Nobody is asked to
    // confirm a start that is bound to be refused.
    async start() {
      const isRefused = entry_count < tournament.min_players
      if (!isRefused && !(await askToStart(name, scheduled_start_at, entry_count))) return
      await act('start', () => start(tournament), {
        done: ({ tables_created, total_participants }) => [
          `Турнир запущен! Создано столов: ${tables_created}, игроков: ${total_participants}`,
          name,
        ],
        failed: 'Ошибка запуска турнира',
      })
    },
    pause: () =>
      act('pause', () => steer(id, 'pause'), { done: ['Турнир на паузе', name], failed: 'Ошибка паузы' }),
    resume: () =>
      act('resume', () => steer(id, 'resume'), {
        done: ['Турнир возобновлен', name],
        failed: 'Ошибка возобновления',
      }),
    advance: () =>
      act('advance', () => advance(tournament), {
        done: (level) => [`Уровень ${level}`, name],
        failed: 'Ошибка повышения уровня',
      }),
    async end() {
      const isSure = await confirm({
        title: 'Завершить турнир?',
        text: `Кто ещё играет в «${name}», займёт место по фишкам, и призы будут выплачены. Отменить это нельзя.`,
        action: 'Завершить',
        danger: true,
      })
      if (!isSure) return
      await act('end', () => steer(id, 'end'), {
        // The end may have to wait for the hand being played, so the message follows the server's
        // answer.
        done: ({ is_waiting }) => [is_waiting ? 'Турнир завершится после раздачи' : 'Турнир завершен', name],
        failed: 'Ошибка завершения',
      })
    },
    issueTickets: () =>
      act('issueTickets', () => issueTickets(tournament), {
        done({ total_entries, tickets_issued }) {
          // Missing counts are read as 0. When no tickets were issued, a second line explains that
          // the winners already have theirs.
          const told = `Выдано ${counted(total_entries ?? 0, TICKET_ENTRIES)} для ${counted(tickets_issued ?? 0, WINNERS)}`
          return tickets_issued ? told : [told, 'Всё, что положено победителям, уже у них']
        },
        failed: 'Ошибка выдачи входов',
      }),
    async remove() {
      // The sentence about returned fees appears only with both a buy-in and entrants: 1000 with 0
      // entrants leaves it out.
      const isSure = await confirm({
        title: 'Удалить турнир?',
        text: `Турнир "${name}" и все связанные данные будут удалены. Это действие необратимо.${buy_in && entry_count ? ' Взносы вернутся участникам.' : ''}`,
        action: 'Удалить',
        danger: true,
      })
      if (!isSure) return
      await act(
        'remove',
        () => unwrap(backendClient.rpc('delete_online_tournament', { p_tournament_id: id })),
        {
          done: ['Турнир удален', name],
          failed: 'Ошибка удаления',
        },
      )
    },
  }
}
