import { leftText, timeText } from '../../../../src/tournament/clock/announcements.ts'
import { plural } from '../../../../src/ui/text/format.ts'
import { readWords, type Word } from './spoken-numbers.ts'
import { findMeanings, type Meaning } from './vocabulary.ts'

/** What the director's page is to do; it carries this out itself. */
interface ActionResult {
  action: string
  minutes?: number
  duration?: number
  level?: number
  message?: string
  /** The clock is to run from then on, whether it does now or not. */
  starts?: boolean
}

export interface Understood {
  /** As it stands in the log of commands. */
  command: string
  recognized: boolean
  /** Spoken back; empty where the action itself is an announcement. */
  reply: string
  result?: ActionResult
  /** The deed that seems to be meant: more was said than belongs to it, so the director is asked. */
  deed?: string
}

interface Command {
  /** All of these, each alone or by one of its alternatives. */
  needs: (Meaning | Meaning[])[]
  /** What may be said with it. */
  takes?: Meaning[]
  /** Names, too. */
  takesNames?: boolean
  /** Which amount belongs to it; without one it isn't meant, unless it asks. */
  amount?: 'minutes' | 'number'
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

const announcing = (message: string, deed: string) => ({
  action: 'announce',
  details: () => ({ message }),
  deed,
})
const PAUSE = { action: 'pause_tournament', reply: 'Турнир на паузе.', deed: 'Поставить на паузу' }
const RESUME = { action: 'resume_tournament', reply: 'Турнир продолжается.', deed: 'Продолжить турнир' }
const SET_TIMER = {
  amount: 'minutes',
  action: 'set_timer',
  reply: 'Таймер установлен.',
  details: (minutes: number) => ({ minutes }),
  deed: (minutes: number) => `Поставить на таймер ${timeText(minutes * 60)}`,
} as const

/** Of those that fit, the one is meant that leaves least of the sentence over; then the first. */
const commands: Command[] = [
  { needs: [['off', 'finish', 'not'], 'pause'], takes: ['resume'], ...RESUME },
  { needs: ['resume'], takes: ['pause'], ...RESUME },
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
    needs: ['next', ['level', 'blinds']],
    takes: ['start'],
    action: 'next_blind_level',
    reply: 'Перехожу на следующий уровень.',
    deed: 'Перейти на следующий уровень',
  },
  {
    needs: ['previous', ['level', 'blinds']],
    takes: ['start'],
    action: 'previous_blind_level',
    reply: 'Возвращаю предыдущий уровень.',
    deed: 'Вернуть предыдущий уровень',
  },
  {
    needs: ['level'],
    takes: ['blinds', 'start'],
    amount: 'number',
    action: 'set_level',
    reply: 'Меняю уровень.',
    details: (level) => ({ level }),
    deed: (level) => `Поставить уровень ${level}`,
  },
  { needs: ['timer'], takes: ['start'], mayStart: true, ...SET_TIMER },
  { needs: ['put', 'time'], ...SET_TIMER, isGuess: true },
  {
    needs: ['add'],
    takes: ['timer', 'level', 'break'],
    amount: 'minutes',
    ask: 'Сколько минут добавить?',
    action: 'add_time',
    reply: 'Время добавлено.',
    details: (minutes) => ({ minutes }),
    deed: (minutes) => `Добавить ${timeText(minutes * 60)}`,
  },
  {
    needs: ['off', 'time'],
    takes: ['timer', 'level', 'break'],
    amount: 'minutes',
    action: 'add_time',
    reply: 'Время убавлено.',
    details: (minutes) => ({ minutes: -minutes }),
    deed: (minutes) => `Убавить ${timeText(minutes * 60)}`,
  },
  {
    needs: [['stop', 'pause'], 'timer'],
    action: 'stop_timer',
    reply: 'Таймер остановлен.',
    deed: 'Остановить таймер',
  },
  {
    needs: [['start', 'resume'], 'timer'],
    action: 'start_timer',
    reply: 'Таймер запущен.',
    deed: 'Запустить таймер',
  },
  {
    needs: ['break'],
    takes: ['start', 'stop'],
    amount: 'minutes',
    ask: 'На сколько минут сделать перерыв?',
    action: 'break',
    reply: 'Объявляю перерыв.',
    details: (duration) => ({ duration }),
    deed: (minutes) => `Объявить перерыв на ${timeText(minutes * 60)}`,
  },
  {
    needs: [['finish', 'not'], 'break'],
    takes: ['resume', 'start', 'timer'],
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
  {
    needs: ['ask', ['time', 'timer', 'left', 'break', 'next', 'start', 'finish']],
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
    needs: ['add'],
    takes: ['players', 'tables'],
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
    takes: ['players'],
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

/** What the answer says is all there is to do. */
const answersOnly = new Set(['chip_leaders', 'tell_clock'])

const notDone = (reply: string, command = 'unknown') => ({ command, recognized: false, reply })
const UNKNOWN = notDone('Не понял команду. Повторите, пожалуйста.')
const FORBIDDEN = notDone('Ничего не меняю. Скажите, что нужно сделать.')
const NOT_NOW = notDone('Выполняю по одной команде и сразу. Скажите ту, что нужна сейчас.')

/** With more words around it, it was talk in which those of a command occurred. */
const MOST_AROUND = 4

const toHall = '(?:(?:те)?(?: всем| залу| игрокам)?)'
/** «Объявление: …», «скажи всем, что …». */
const DICTATED = new RegExp(
  `^\\s*(?:об[ъь]явлени[ея]|(?:об[ъь]яви|скажи|сообщи)${toHall},? что)[\\s:,.-]+(\\S.*)$`,
  'isu',
)
/** Words to the hall unless they are a command. */
const ANNOUNCED = new RegExp(`^\\s*об[ъь]яви${toHall}[\\s:,.-]+(\\S.*)$`, 'isu')

/**
 * A question is answered, and changes nothing. A command that explains all that was said is carried out. Where something is left
 * over the director is asked whether he means it, or told why nothing happens: «не», «через десять минут», two at once.
 */
export function understand(text: string): Understood {
  const dictated = DICTATED.exec(text)?.[1]
  if (dictated) return done('announce', '', { message: dictated })
  const words = readWords(text).map((word) => ({ ...word, meanings: findMeanings(word.text) }))
  const isQuestion = has(words, 'ask')
  const meant = findMeant(words, isQuestion)
  if (!meant) {
    const message = ANNOUNCED.exec(text)?.[1]
    return message ? done('announce', '', { message }) : UNKNOWN
  }
  const { command, amount, rest } = meant
  const { action, reply = '', deed, details } = command
  if (isQuestion) return done(action, reply)
  if (deed && (has(rest, 'not') || isForbidden(words))) return FORBIDDEN
  const second = findMeant(rest, false)?.command.action ?? action
  if (has(rest, 'later') || second !== action) return NOT_NOW
  if (!deed) return rest.length && !has(words, 'show') ? UNKNOWN : done(action, reply)
  if (rest.length > MOST_AROUND) return UNKNOWN
  if (command.amount && !amount) return notDone(command.ask ?? UNKNOWN.reply, action)
  const starts = command.mayStart && (has(words, 'start') || has(words, 'resume'))
  const understood = done(action, reply, { ...details?.(amount ?? 0), ...(starts && { starts }) })
  const isSure = !rest.length && !command.isGuess && !text.trim().endsWith('?')
  return isSure ? understood : { ...understood, deed: typeof deed === 'string' ? deed : deed(amount ?? 0) }
}

function done(action: string, reply: string, details: Partial<ActionResult> = {}): Understood {
  const result = answersOnly.has(action) ? undefined : { action, ...details }
  return { command: action, recognized: true, reply, result }
}

interface HeardWord extends Word {
  meanings: Meaning[]
}

const has = (words: HeardWord[], meaning: Meaning) => words.some(({ meanings }) => meanings.includes(meaning))

/** «Не надо», «не запускай», but not «дилер не успевает». */
const isForbidden = (words: HeardWord[]) =>
  words.some(({ text }, at) => text === 'не' && words[at + 1]?.meanings.length)

/** Whoever says «запустили» or «закончился» tells of something. «Продли» is a command. */
const TOLD = /((?<!прод)л[аио]?|с[ья])$/
const DEEDS: Meaning[] = ['start', 'stop', 'resume', 'off', 'finish', 'add']

/** The command that explains most of the words, its amount, and what it leaves over. */
function findMeant(words: HeardWord[], isQuestion: boolean) {
  const fitting = commands.flatMap((command) => {
    const { needs, takes = [], takesNames, ask, deed } = command
    if (isQuestion && (deed || takesNames)) return []
    if (!needs.every((need) => [need].flat().some((one) => has(words, one)))) return []
    // «Таймер двадцать» are minutes.
    const counted =
      (command.amount === 'minutes' && words.find(({ minutes }) => minutes)) ||
      (command.amount && words.find(({ number }) => number !== undefined))
    if (command.amount && !counted && !ask) return []
    const known = new Set<Meaning>([...needs.flat(), ...takes, 'company', 'put', 'tournament'])
    if (!deed) known.add('show').add('tell').add('ask')
    const rest = words.filter((word) => {
      const isTold = deed && TOLD.test(word.text)
      const isName = takesNames && !word.meanings.length
      const isKnown = word.meanings.some((one) => known.has(one) && !(isTold && DEEDS.includes(one)))
      return word !== counted && !isName && !isKnown
    })
    const isWhole = !command.amount || counted
    return {
      command,
      rest,
      amount: counted?.minutes ?? counted?.number,
      left: rest.length + (isWhole ? 0 : 0.5),
    }
  })
  return fitting.sort((a, b) => a.left - b.left)[0]
}

function announceTimeLeft(minutes: number): Partial<ActionResult> {
  const verb = plural(minutes < 1 ? Math.round(minutes * 60) : minutes, ['осталась', 'осталось', 'осталось'])
  return { message: `Внимание! До окончания уровня ${verb} ${leftText(minutes * 60)}.` }
}
