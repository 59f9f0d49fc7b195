/*
 * Lists what can be said to the assistant and which action each phrase stands for. An entry
 * describes a sentence by meanings rather than words: those it needs, those it tolerates, and the
 * amount that belongs to it. Its `details` turn the amount into fields of an `ActionResult`, and
 * its `deed` puts the action into words. Phrases with the same outcome share a constant that is
 * spread into their entries. Order counts, since the earlier of two equally good entries is meant.
 */
import { leftText, timeText } from '../../../../src/tournament/clock/announcements.ts'
import { plural } from '../../../../src/ui/text/format.ts'
import type { Meaning } from './vocabulary.ts'

/** What the director's page is to do; it carries this out itself. */
export interface ActionResult {
  action: string
  /**
   * For the timer or for added time; negative where time is taken off.
   */
  minutes?: number
  /**
   * The length of a break, in minutes.
   */
  duration?: number
  level?: number
  /**
   * The text to be announced to the hall.
   */
  message?: string
  /** The clock is to run from then on, whether it does now or not. */
  starts?: boolean
}

/**
 * One way of saying something. Several entries may lead to the same action, each with its own
 * conditions and its own degree of certainty.
 */
interface Command {
  /** All of these, each alone or by one of its alternatives. */
  needs: (Meaning | Meaning[])[]
  /** What may be said with it. */
  takes?: Meaning[]
  /** Names, too. */
  takesNames?: boolean
  /** Only where nothing else is said. */
  isAlone?: boolean
  /** Which amount belongs to it; without one it isn't meant, unless it asks. */
  amount?: 'minutes' | 'number'
  /**
   * The question for an amount that wasn't said. Adding time and calling a break have one; setting
   * a level or the timer has none, so without a number those entries aren't meant.
   */
  ask?: string
  action: string
  reply?: string
  /** What the action is told of the amount. */
  details?: (amount: number) => Partial<ActionResult>
  /** In the director's words. What has none only shows or tells something, and may answer a question. */
  deed?: string | ((amount: number) => string)
  /** The clock is to run afterwards, where that was said, too. */
  mayStart?: boolean
  /** The same words may well mean something else. */
  isGuess?: boolean
}

/**
 * For announcements with a fixed text. Spread it into an entry after its `needs` and `takes`.
 */
const announcing = (message: string, deed: string) => ({
  action: 'announce',
  // The message travels through `details`, as a command has no field for it; the amount is
  // ignored.
  details: () => ({ message }),
  deed,
})
/**
 * Said either as a pause or as stopping the tournament. Stopping alone, or together with the
 * timer, leads to `STOP_TIMER` instead.
 */
const PAUSE = { action: 'pause_tournament', reply: 'Турнир на паузе.', deed: 'Поставить на паузу' }
/**
 * Ending a pause and resuming share this outcome.
 */
const RESUME = { action: 'resume_tournament', reply: 'Турнир продолжается.', deed: 'Продолжить турнир' }
const STOP_TIMER = { action: 'stop_timer', reply: 'Таймер остановлен.', deed: 'Остановить таймер' }
/**
 * Serves a bare "start" or "go" as well as starting or resuming the timer by name.
 */
const START_TIMER = { action: 'start_timer', reply: 'Таймер запущен.', deed: 'Запустить таймер' }
/**
 * `as const` keeps `amount` the literal 'minutes'; widened to string it wouldn't fit `Command`.
 */
const SET_TIMER = {
  amount: 'minutes',
  action: 'set_timer',
  reply: 'Таймер установлен.',
  details: (minutes: number) => ({ minutes }),
  // `timeText` takes seconds: 15 minutes are passed as 900.
  deed: (minutes: number) => `Поставить на таймер ${timeText(minutes * 60)}`,
} as const

/**
 * The cast on `takes` keeps it an ordinary array, since `as const` would make it a readonly tuple
 * that `Command` doesn't accept. Only the entry for "add" puts a question to this; "more" with a
 * time has none and so needs its amount.
 */
const ADD_TIME = {
  takes: ['timer', 'level', 'break'] as Meaning[],
  amount: 'minutes',
  action: 'add_time',
  reply: 'Время добавлено.',
  // Taking time off uses the same action with a minus sign, so whoever carries it out must accept
  // both.
  details: (minutes: number) => ({ minutes }),
  deed: (minutes: number) => `Добавить ${timeText(minutes * 60)}`,
} as const

/**
 * Shared by three entries. With a level or blinds named it tolerates other words; urging or a bare
 * "next" counts only where nothing else is said, and the bare one is merely a guess.
 */
const NEXT_LEVEL = {
  action: 'next_blind_level',
  reply: 'Перехожу на следующий уровень.',
  deed: 'Перейти на следующий уровень',
}
/**
 * Unlike the next level, a bare "previous" has no entry: it needs a level, blinds or urging.
 */
const PREVIOUS_LEVEL = {
  action: 'previous_blind_level',
  reply: 'Возвращаю предыдущий уровень.',
  deed: 'Вернуть предыдущий уровень',
}

/**
 * Used in two ways: within `needs` one of these has to be said, while in `takes` they are merely
 * allowed. The question about sold entries needs both, so that it isn't taken for a report that a
 * player bought in.
 */
const ENTRY_TIMES: Meaning[] = ['until', 'level', 'time', 'left', 'finish']

/** Of those that fit, the one is meant that leaves least of the sentence over; then the first. */
export const commands: Command[] = [
  { needs: [['off', 'finish', 'over', 'not'], 'pause'], takes: ['resume', 'go'], ...RESUME },
  { needs: ['resume'], takes: ['pause', 'go'], ...RESUME },
  { needs: ['pause'], takes: ['start', 'stop'], ...PAUSE },
  { needs: ['stop', 'tournament'], ...PAUSE },
  {
    needs: ['start', 'tournament'],
    action: 'start_tournament',
    reply: 'Запускаю турнир.',
    deed: 'Запустить турнир',
  },
  {
    needs: ['finish', 'tournament'],
    action: 'complete_tournament',
    reply: 'Завершаю турнир.',
    deed: 'Завершить турнир',
  },
  {
    needs: ['over', 'tournament'],
    action: 'complete_tournament',
    reply: 'Завершаю турнир.',
    deed: 'Завершить турнир',
    isGuess: true,
  },
  {
    needs: ['next', ['level', 'blinds']],
    takes: ['start', 'go', 'timer'],
    mayStart: true,
    ...NEXT_LEVEL,
  },
  { needs: ['next', 'urge'], isAlone: true, ...NEXT_LEVEL },
  { needs: ['next'], isAlone: true, isGuess: true, ...NEXT_LEVEL },
  {
    needs: ['previous', ['level', 'blinds']],
    takes: ['start', 'go', 'timer'],
    mayStart: true,
    ...PREVIOUS_LEVEL,
  },
  { needs: ['previous', 'urge'], isAlone: true, ...PREVIOUS_LEVEL },
  {
    needs: ['level'],
    takes: ['blinds', 'start', 'timer'],
    mayStart: true,
    amount: 'number',
    action: 'set_level',
    reply: 'Меняю уровень.',
    // The number is the level itself, not a step from the current one.
    details: (level) => ({ level }),
    deed: (level) => `Поставить уровень ${level}`,
  },
  { needs: ['timer'], takes: ['start'], mayStart: true, ...SET_TIMER },
  { needs: ['put', 'time'], ...SET_TIMER, isGuess: true },
  { needs: ['add'], ask: 'Сколько минут добавить?', ...ADD_TIME },
  // «Ещё по одной» aren't minutes.
  { needs: ['more', 'time'], ...ADD_TIME },
  {
    needs: ['off', 'time'],
    takes: ['timer', 'level', 'break'],
    amount: 'minutes',
    action: 'add_time',
    reply: 'Время убавлено.',
    // Five minutes become -5 for the action, while the deed below still speaks of five, as its
    // verb already says that they are taken away.
    details: (minutes) => ({ minutes: -minutes }),
    deed: (minutes) => `Убавить ${timeText(minutes * 60)}`,
  },
  { needs: [['stop', 'pause'], 'timer'], ...STOP_TIMER },
  { needs: ['stop'], isAlone: true, ...STOP_TIMER },
  { needs: [['start', 'resume'], 'timer'], ...START_TIMER },
  // The tournament begins with its clock, or goes on after a pause.
  { needs: [['start', 'go']], isAlone: true, ...START_TIMER },
  {
    needs: ['break'],
    takes: ['start', 'stop', 'resume'],
    amount: 'minutes',
    ask: 'На сколько минут сделать перерыв?',
    action: 'break',
    reply: 'Объявляю перерыв.',
    // A break passes its minutes on as `duration`; `minutes` belongs to the timer actions.
    details: (duration) => ({ duration }),
    deed: (minutes) => `Объявить перерыв на ${timeText(minutes * 60)}`,
  },
  {
    needs: [['finish', 'over', 'stop', 'not'], 'break'],
    takes: ['resume', 'start', 'go', 'timer'],
    mayStart: true,
    action: 'end_break',
    deed: 'Закончить перерыв',
  },

  // Said to the hall.
  {
    needs: ['left', 'time'],
    takes: ['level', 'until', 'finish'],
    amount: 'minutes',
    action: 'announce',
    details: announceTimeLeft,
    // The deed is built from the same seconds as the announcement itself, so both name the same
    // time.
    deed: (minutes) => `Объявить, что до конца уровня ${leftText(minutes * 60)}`,
  },
  { needs: ['silence'], ...announcing('Внимание! Просим соблюдать тишину в зале.', 'Попросить тишины') },
  {
    needs: ['last', 'hand'],
    takes: ['later', 'break'],
    ...announcing('Внимание! Последняя раздача.', 'Объявить последнюю раздачу'),
  },
  {
    needs: ['final'],
    takes: ['tables', 'start'],
    ...announcing('Внимание! Начинается финальный стол. Удачи финалистам!', 'Объявить финальный стол'),
  },
  {
    needs: ['awards'],
    takes: ['players', 'start'],
    ...announcing('Внимание! Приглашаем победителей на награждение.', 'Позвать на награждение'),
  },

  // What only shows or tells.
  { needs: ['ask', 'entry'], takes: ENTRY_TIMES, action: 'tell_entries' },
  { needs: ['ask', 'sold', ENTRY_TIMES], takes: ENTRY_TIMES, action: 'tell_entries' },
  {
    needs: ['ask', ['time', 'timer', 'left', 'break', 'pause', 'next', 'start', 'finish']],
    takes: ['later', 'level', 'blinds', 'until'],
    action: 'tell_clock',
  },
  { needs: [['show', 'tell'], 'next', ['level', 'blinds']], action: 'tell_clock' },
  {
    needs: ['move'],
    takes: ['players', 'tables', 'final'],
    takesNames: true,
    action: 'show_seating',
    reply: 'Выберите игроку новое место на рассадке.',
  },
  {
    needs: ['remove'],
    takes: ['players', 'tables'],
    takesNames: true,
    action: 'show_players',
    reply: 'Отметьте выбывшего в списке игроков.',
  },
  {
    needs: ['sold'],
    takes: ['add', 'players', 'tables'],
    takesNames: true,
    action: 'show_players',
    reply: 'Отметьте это у игрока в списке.',
  },
  {
    needs: ['add', 'players'],
    takes: ['tables'],
    takesNames: true,
    action: 'show_players',
    reply: 'Добавьте игрока в списке.',
  },
  {
    needs: ['balance'],
    takes: ['tables', 'players'],
    action: 'rebalance_tables',
    reply: 'Открываю балансировку столов.',
  },
  { needs: ['leaders'], takes: ['chips'], action: 'chip_leaders' },
  { needs: ['chips'], takes: ['players'], action: 'announce_chip_stats' },
  { needs: ['statistics'], action: 'show_stats', reply: 'Показываю статистику.' },
  { needs: ['payouts'], action: 'show_payouts', reply: 'Показываю выплаты.' },
  {
    needs: [
      ['seating', 'tables'],
      ['seating', 'show', 'ask'],
    ],
    takes: ['players', 'left'],
    action: 'show_seating',
    reply: 'Показываю рассадку.',
  },
  {
    needs: ['players'],
    takes: ['left', 'tables'],
    action: 'show_players',
    reply: 'Показываю список игроков.',
  },
  { needs: [['blinds', 'level']], action: 'announce_blinds' },
]

/**
 * A function declaration, unlike a constant, can be used by the table above it.
 */
function announceTimeLeft(minutes: number): Partial<ActionResult> {
  // The verb has to agree with the number that is spoken. Below one minute that is the seconds:
  // 0.5 picks the form for 30, while 1 picks the one for a single minute.
  const verb = plural(minutes < 1 ? Math.round(minutes * 60) : minutes, ['осталась', 'осталось', 'осталось'])
  return { message: `Внимание! До окончания уровня ${verb} ${leftText(minutes * 60)}.` }
}
