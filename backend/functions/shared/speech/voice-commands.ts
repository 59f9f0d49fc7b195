import { readMinutes, readNumber, readWords } from './spoken-numbers.ts'

/** What the director's page is to do; it carries this out itself. */
interface ActionResult {
  action: string
  minutes?: number
  duration?: number
  level?: number
  message?: string
}

export interface Understood {
  /** As it stands in the log of commands. */
  command: string
  recognized: boolean
  /** Spoken back; empty where the action itself is an announcement. */
  reply: string
  result?: ActionResult
}

/** Beginnings of the words that carry a meaning, among them what recognition likes to make of them. */
const meanings = {
  not: ['не', 'отмен', 'нельзя'],
  start: ['запус', 'запущ', 'старт', 'начн', 'начат', 'начин', 'включ'],
  stop: ['останов', 'стоп', 'выключ'],
  pause: ['пауз', 'приостан'],
  resume: ['возобнов', 'продолж', 'сним', 'снят', 'убер'],
  finish: ['заверш', 'законч', 'заканч', 'оконч', 'конец'],
  next: ['следующ', 'вперед', 'повыс', 'подним', 'подня'],
  previous: ['предыдущ', 'назад', 'прошл', 'верни', 'верну'],
  // Recognised only so that «установить» isn't taken for «остановить».
  set: ['установ'],
  add: ['добав', 'прибав', 'плюс', 'накин'],
  left: ['остал', 'остае'],
  time: ['минут', 'секунд'],
  tournament: ['турнир', 'игру', 'игра', 'игры'],
  level: ['уров', 'левел'],
  blinds: ['блайн', 'блайд', 'бланд', 'блинд', 'слайд'],
  timer: ['таймер', 'тайме', 'врем', 'часы', 'отсчет'],
  break: ['перерыв', 'перекур'],
  players: ['игрок', 'участник'],
  tables: ['стол', 'столы', 'столов'],
  seating: ['рассад', 'посад'],
  balance: ['баланс', 'перебаланс', 'ребаланс', 'сбаланс', 'выровня'],
  statistics: ['статист'],
  payouts: ['выплат', 'призов', 'призы'],
  chips: ['чип', 'фиш', 'стек', 'стэк'],
  leaders: ['лидер', 'чиплид'],
  silence: ['тиш', 'тихо'],
  last: ['последн', 'крайн'],
  hand: ['рук', 'раздач'],
  final: ['финал'],
  awards: ['награжд', 'награди'],
  remove: ['исключ', 'выбы', 'удал', 'выгон'],
  move: ['пересад', 'перемест'],
  show: ['покаж', 'показ', 'открой', 'откры', 'список'],
  announce: ['объяв', 'обьяв', 'скаж'],
} satisfies Record<string, string[]>
type Meaning = keyof typeof meanings

interface Heard {
  minutes?: number
  number?: number
}

interface Command {
  /** All of these, each alone or by one of its alternatives. */
  needs: (Meaning | Meaning[])[]
  action: string
  reply?: string
  /** What the action is told; undefined when the command lacks it. */
  details?(heard: Heard): Partial<ActionResult> | undefined
  /** What to say when the details are missing; without it the next command is tried. */
  ask?: string
}

const withMinutes = ({ minutes }: Heard) => (minutes ? { minutes } : undefined)
const announcing = (message: string) => ({ action: 'announce', details: () => ({ message }) })

/** The first that fits wins, so what says more stands before what says less. */
const commands: Command[] = [
  { needs: ['finish', 'break'], action: 'end_break' },
  {
    needs: ['break'],
    action: 'break',
    reply: 'Объявляю перерыв.',
    details: ({ minutes }) => (minutes ? { duration: minutes } : undefined),
    ask: 'На сколько минут сделать перерыв?',
  },
  {
    needs: ['add'],
    action: 'add_time',
    reply: 'Время добавлено.',
    details: withMinutes,
    ask: 'Сколько минут добавить?',
  },
  { needs: [['stop', 'pause'], 'timer'], action: 'stop_timer', reply: 'Таймер остановлен.' },
  { needs: ['left', 'time'], action: 'announce', details: announceTimeLeft },
  { needs: ['timer'], action: 'set_timer', reply: 'Таймер установлен.', details: withMinutes },
  { needs: [['start', 'resume'], 'timer'], action: 'start_timer', reply: 'Таймер запущен.' },
  {
    needs: ['next', ['level', 'blinds']],
    action: 'next_blind_level',
    reply: 'Перехожу на следующий уровень.',
  },
  {
    needs: ['previous', ['level', 'blinds']],
    action: 'previous_blind_level',
    reply: 'Возвращаю предыдущий уровень.',
  },
  {
    needs: ['level'],
    action: 'set_level',
    reply: 'Меняю уровень.',
    details: ({ number }) => (number ? { level: number } : undefined),
  },
  { needs: ['resume'], action: 'resume_tournament', reply: 'Турнир продолжается.' },
  { needs: ['pause'], action: 'pause_tournament', reply: 'Турнир на паузе.' },
  { needs: ['stop', 'tournament'], action: 'pause_tournament', reply: 'Турнир на паузе.' },
  { needs: ['finish', 'tournament'], action: 'complete_tournament', reply: 'Завершаю турнир.' },
  { needs: ['start', 'tournament'], action: 'start_tournament', reply: 'Запускаю турнир.' },
  { needs: ['move'], action: 'show_seating', reply: 'Выберите игроку новое место на рассадке.' },
  { needs: ['remove'], action: 'show_players', reply: 'Отметьте выбывшего в списке игроков.' },
  { needs: ['balance'], action: 'rebalance_tables', reply: 'Открываю балансировку столов.' },
  { needs: ['leaders'], action: 'chip_leaders' },
  { needs: ['chips'], action: 'announce_chip_stats' },
  { needs: ['statistics'], action: 'show_stats', reply: 'Показываю статистику.' },
  { needs: ['payouts'], action: 'show_payouts', reply: 'Показываю выплаты.' },
  { needs: ['silence'], ...announcing('Внимание! Просим соблюдать тишину в зале.') },
  { needs: ['last', 'hand'], ...announcing('Внимание! Последняя раздача.') },
  { needs: ['final'], ...announcing('Внимание! Начинается финальный стол. Удачи финалистам!') },
  { needs: ['awards'], ...announcing('Внимание! Приглашаем победителей на награждение.') },
  { needs: ['seating'], action: 'show_seating', reply: 'Показываю рассадку.' },
  { needs: ['show', 'tables'], action: 'show_seating', reply: 'Показываю рассадку.' },
  { needs: ['players'], action: 'show_players', reply: 'Показываю список игроков.' },
  { needs: [['blinds', 'level']], action: 'announce_blinds' },
]

const UNKNOWN: Understood = {
  command: 'unknown',
  recognized: false,
  reply: 'Не понял команду. Повторите, пожалуйста.',
}

/** Commands that are done once the answer is spoken: the page has nothing to carry out. */
const answersOnly = new Set(['chip_leaders'])

export function understand(text: string): Understood {
  const dictated = /^\s*об[ъь]явлени[ея][\s:,.-]+(\S.*)$/isu.exec(text)?.[1]
  if (dictated) return understood('announce', '', { message: dictated })
  const words = readWords(text)
  const heard = new Set(words.flatMap(findMeanings))
  if (heard.has('not')) return UNKNOWN
  const values = { minutes: readMinutes(words), number: readNumber(words) }
  for (const { needs, action, reply = '', details, ask } of commands) {
    if (!needs.every((need) => [need].flat().some((meaning) => heard.has(meaning)))) continue
    const told = details ? details(values) : {}
    if (told) return understood(action, reply, told)
    if (ask) return { command: action, recognized: false, reply: ask }
  }
  const message = heard.has('announce') ? text.trim().replace(/^\S+\s*/, '') : ''
  return message ? understood('announce', '', { message }) : UNKNOWN
}

function understood(action: string, reply: string, details: Partial<ActionResult>): Understood {
  const result = answersOnly.has(action) ? undefined : { action, ...details }
  return { command: action, recognized: true, reply, result }
}

/** A word that means nothing as it stands is taken for the one it differs from by a single letter. */
function findMeanings(word: string): Meaning[] {
  const named = (fits: (beginning: string) => boolean) =>
    (Object.keys(meanings) as Meaning[]).filter((meaning) => meanings[meaning].some(fits))
  const exact = named((beginning) => (beginning === 'не' ? word === beginning : word.startsWith(beginning)))
  return exact.length ? exact : named((beginning) => beginning.length >= 5 && isNearly(word, beginning))
}

/** Whether the word begins with this but for one letter that is wrong, missing or too many. */
function isNearly(word: string, beginning: string): boolean {
  let at = 0
  while (at < beginning.length && word[at] === beginning[at]) at++
  return [
    [at + 1, at + 1],
    [at, at + 1],
    [at + 1, at],
  ].some(([inWord, inBeginning]) => word.slice(inWord).startsWith(beginning.slice(inBeginning)))
}

function announceTimeLeft({ minutes }: Heard): Partial<ActionResult> | undefined {
  if (!minutes) return undefined
  const [amount, forms] =
    minutes < 1
      ? [Math.round(minutes * 60), { one: 'секунда', few: 'секунды', many: 'секунд', other: 'секунды' }]
      : [minutes, { one: 'минута', few: 'минуты', many: 'минут', other: 'минуты' }]
  const form = new Intl.PluralRules('ru').select(amount)
  const verb = form === 'one' ? 'осталась' : 'осталось'
  return { message: `Внимание! До окончания уровня ${verb} ${amount} ${forms[form as keyof typeof forms]}.` }
}
