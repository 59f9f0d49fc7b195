/*
 * Turns a command name from the voice assistant into work on the tournament, its clock and the
 * page. `handleVoiceAction` looks the name up in a table whose entries say what to send to the
 * backend, which events the clock gets, which tab opens and what the notice says. The order
 * matters: the director confirms play first, then the backend step is awaited, and only then is
 * the clock told and success announced. The answer is true, false for a command not carried out,
 * or undefined when the director has gone back.
 */
import { createLogger } from '@/core/logger.ts'
import { failureText } from '@/core/writing/write.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { leftText, timeText } from '../clock/announcements.ts'
import { confirmPlay } from '../clock/confirm-play.ts'
import type { ClockEvent } from '../clock/engine/engine.ts'
import type { RunningClock } from '../clock/engine/tournament-clock.ts'
import type { ActionDetails } from '../clock/voice/requests.ts'
import { offerStartBack, sendStep } from '../record/actions.ts'
import type { Tournament } from '../record/queries.ts'
import { isAhead } from '../record/statuses.ts'
import { completeTournament } from './actions.ts'
import type { DirectorTab } from './tabs.ts'

const log = createLogger('TD')

interface VoiceParameters extends ActionDetails {
  /** Seconds. */
  time?: number
  /**
   * Only 'next' and 'prev' move the level; with another value `level_change` yields no events, and
   * the command ends as false.
   */
  direction?: string
}

/**
 * Each part is optional, and the handler runs those present in a fixed order: `send`, `events`,
 * `tab`, `said`.
 */
interface VoiceAction {
  /** False when the director has thought better of it. */
  send?: (tournament: Tournament, parameters: VoiceParameters) => Promise<unknown>
  /** What the clock is told. None: the command lacks a value, so there is nothing to do. */
  events?: (parameters: VoiceParameters) => ClockEvent[]
  tab?: DirectorTab
  /** The tab within that tab. */
  part?: string
  said?: (parameters: VoiceParameters) => [title: string, text: string]
}

const NEXT: ClockEvent = { type: 'nextLevel' }
const PREVIOUS: ClockEvent = { type: 'prevLevel' }
const START: ClockEvent = { type: 'start' }
const DONE = 'Голосовая команда выполнена'

/** Nothing is left to do: the voice panel has spoken itself, and the page follows the tournament anyway. */
const NOTHING: VoiceAction = {}
const SEATING: VoiceAction = {
  tab: 'players',
  part: 'seating',
  said: () => ['🎲 Рассадка', 'Управление рассадкой игроков'],
}

const ACTIONS: Record<string, VoiceAction> = {
  start_tournament: {
    send: (tournament) => sendStep(tournament, 'start'),
    events: () => [{ type: 'started' }],
    said: () => ['✅ Турнир запущен', DONE],
  },
  pause_tournament: {
    send: (tournament) => sendStep(tournament, 'pause'),
    said: () => ['⏸️ Турнир приостановлен', DONE],
  },
  resume_tournament: {
    send: (tournament) => sendStep(tournament, 'resume'),
    events: () => [{ type: 'started' }],
    said: () => ['▶️ Турнир возобновлен', DONE],
  },
  complete_tournament: {
    // The handler stops only at exactly false, so an empty answer must become one. Otherwise null
    // or undefined would pass for a finished tournament.
    send: async ({ id }, options) => Boolean(await completeTournament(id, options)),
    said: () => ['🏆 Турнир завершен', DONE],
  },

  next_blind_level: {
    events: () => [NEXT],
    said: () => ['⬆️ Следующий уровень', 'Переход к следующему уровню блайндов'],
  },
  previous_blind_level: {
    events: () => [PREVIOUS],
    said: () => ['⬇️ Предыдущий уровень', 'Возврат к предыдущему уровню блайндов'],
  },
  set_level: { events: ({ level }) => (level ? [{ type: 'setLevel', level }] : []) },
  level_change: {
    events: ({ direction }) => (direction === 'next' ? [NEXT] : direction === 'prev' ? [PREVIOUS] : []),
  },

  start_timer: { events: () => [START], said: () => ['▶️ Таймер запущен', DONE] },
  stop_timer: { events: () => [{ type: 'stop' }], said: () => ['⏹️ Таймер остановлен', DONE] },
  set_timer: {
    // Spoken minutes become the clock's seconds: 15 gives 900. Zero or a missing number gives an
    // empty list, which the handler answers with false.
    events: ({ minutes }) => (minutes ? [{ type: 'setTime', seconds: minutes * 60 }] : []),
    said: ({ minutes }) => ['⏱️ Таймер установлен', `Время: ${leftText((minutes ?? 0) * 60)}`],
  },
  add_time: {
    // Negative minutes pass, too: −5 sends −300 seconds, and the notice puts its own minus before
    // the text for 300.
    events: ({ minutes }) => (minutes ? [{ type: 'addTime', seconds: minutes * 60 }] : []),
    said: ({ minutes = 0 }) =>
      minutes < 0
        ? ['➖ Время убавлено', `−${leftText(-minutes * 60)}`]
        : ['➕ Время добавлено', `+${leftText(minutes * 60)}`],
  },
  timer_update: { events: ({ time }) => (time ? [{ type: 'setTime', seconds: time }] : []) },
  break: {
    // The break is set before the clock starts, so 10 minutes give a break of 600 seconds and then
    // START. That event also makes the handler ask `confirmPlay`.
    events: ({ duration }) => (duration ? [{ type: 'break', seconds: duration * 60 }, START] : []),
    said: ({ duration }) => ['☕ Перерыв', `Перерыв на ${timeText((duration ?? 0) * 60)}`],
  },

  show_stats: { tab: 'overview', said: () => ['📊 Статистика', 'Отображение статистики турнира'] },
  show_players: { tab: 'players', said: () => ['👥 Игроки', 'Отображение списка игроков'] },
  show_payouts: { tab: 'control', said: () => ['💰 Выплаты', 'Отображение структуры выплат'] },
  rebalance_tables: SEATING,
  show_seating: SEATING,

  announce: NOTHING,
  announce_blinds: NOTHING,
  announce_chip_stats: NOTHING,
  end_break: NOTHING,
  tournament_control: NOTHING,
  processed: NOTHING,
}

interface VoicePage {
  /** Null while no tournament is selected. */
  clock: RunningClock | null
  tournament: Tournament | undefined
  /** Shows what was asked for, as far as the page has it. */
  show: (tab: DirectorTab, part?: string) => void
}

/** Carries out what the voice assistant has understood; true once it is done, undefined when the director has gone back. */
export async function handleVoiceAction(
  page: VoicePage,
  name: string,
  parameters: VoiceParameters = {},
): Promise<boolean | undefined> {
  log.debug('Voice action received:', name, parameters)
  // Names come from outside, and a plain lookup would also find inherited members such as
  // `toString`.
  const action = Object.hasOwn(ACTIONS, name) ? ACTIONS[name] : undefined
  if (!action) {
    log.warn('Unknown voice action:', name)
    toast.warning('❓ Неизвестная команда', 'Команда не распознана')
    return false
  }
  const { clock, tournament, show } = page
  const { send, tab, part, said } = action
  // Undefined means that the action has nothing for the clock; an empty list means that a needed
  // value is missing. Only the latter ends the command.
  const events = action.events?.(parameters)
  // The entries build a new array at each call, so this push does not alter the table.
  if (parameters.starts && events?.length) events.push(START)
  // Commands that only open a tab or do nothing pass without a clock or a tournament; those that
  // send or tell something need both.
  if (events?.length === 0 || ((send || events) && !(clock && tournament))) return false
  // Play begins or goes on with it.
  const isStart = events?.some(({ type }) => type === 'start' || type === 'started')
  if (isStart && clock && tournament && !(await confirmPlay(clock, tournament))) return undefined
  try {
    // Awaited before the clock is told: if the step throws or the director goes back, the clock
    // has received nothing.
    if (tournament && (await send?.(tournament, parameters)) === false) return undefined
    // `some` stops at the first event that the clock refuses, so those after it are not
    // dispatched.
    const isRefused = events?.some((event) => !tellClock(clock, event))
    if (tab) show(tab, part)
    // `tournament` was taken from the page before the step was sent, so its status tells whether
    // this was a first start, which alone offers the way back.
    const hasBegun = name === 'start_tournament' && tournament && isAhead(tournament.status)
    if (said && !isRefused)
      toast.success(...said(parameters), hasBegun ? offerStartBack(tournament.id) : undefined)
    return !isRefused
  } catch (error) {
    log.error('Ошибка выполнения голосовой команды:', error)
    toast.error('❌ Ошибка', `Не удалось выполнить голосовую команду. ${failureText(error)}`)
    return false
  }
}

/** False when the clock has stayed as it was, at the end of the structure for one; it says why itself. */
function tellClock(clock: RunningClock | null, event: ClockEvent): boolean {
  // `shown` is compared by identity right after the dispatch, so the clock must replace it
  // synchronously for a change to count. 'started' counts as accepted even if nothing shown has
  // changed.
  const before = clock?.getState().shown
  clock?.dispatch(event)
  return event.type === 'started' || clock?.getState().shown !== before
}
