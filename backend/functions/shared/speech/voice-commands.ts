import { type ActionResult, commands } from './commands.ts'
import { readWords, type Word } from './spoken-numbers.ts'
import { findMeanings, type Meaning } from './vocabulary.ts'

export interface Understood {
  /** As it stands in the log of commands. */
  command: string
  recognized: boolean
  /** Spoken back; empty where the action itself is an announcement. */
  reply: string
  result?: ActionResult
  /** The deed that seems to be meant: more was said than belongs to it, so the director is asked. */
  deed?: string
  /** The answer asks for the minutes. */
  asksAmount?: boolean
}

/** What the answer says is all there is to do. */
const answersOnly = new Set(['chip_leaders', 'tell_clock', 'tell_entries'])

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
 * `before` is a command whose minutes he was asked for: they may come alone.
 */
export function understand(text: string, before = ''): Understood {
  const alone = understandAlone(text)
  if (alone.recognized || !before || !readWords(text).some(({ number, minutes }) => number || minutes))
    return alone
  const together = understandAlone(`${before} ${text}`)
  return together.recognized ? together : alone
}

function understandAlone(text: string): Understood {
  const dictated = DICTATED.exec(text)?.[1]
  if (dictated) return done('announce', '', { message: dictated })
  const words = readWords(text).map((word) => ({ ...word, meanings: findMeanings(word.text) }))
  const isQuestion = has(words, 'ask')
  if (!isQuestion && isForbidden(words)) return FORBIDDEN
  const meant = findMeant(words, isQuestion)
  if (!meant) {
    const message = ANNOUNCED.exec(text)?.[1]
    return message ? done('announce', '', { message }) : UNKNOWN
  }
  const { command, amount, rest } = meant
  const { action, reply = '', deed, details } = command
  if (isQuestion) return done(action, reply)
  if (has(rest, 'not')) return FORBIDDEN
  const second = findMeant(rest, false)
  if (has(rest, 'later') || (second && second.rest.length < rest.length)) return NOT_NOW
  if (!deed) return rest.length && !has(words, 'show') ? UNKNOWN : done(action, reply)
  // «Он сказал пауза», but not «пауза, он упал».
  const first = words.find(({ meanings }) => !meanings.includes('company'))
  if (rest.length > MOST_AROUND || first?.meanings.includes('past')) return UNKNOWN
  const isTalk = text.trim().endsWith('?') || (has(words, 'state') && !words.some(isOrder))
  if (command.amount && !amount && (isTalk || has(rest, 'past'))) return UNKNOWN
  if (command.amount && !amount)
    return { ...notDone(command.ask ?? UNKNOWN.reply, action), asksAmount: Boolean(command.ask) }
  const isStartNamed = has(words, 'start') && (has(words, 'timer') || has(words, 'tournament'))
  const starts = command.mayStart && (isStartNamed || has(words, 'resume') || has(words, 'go'))
  const understood = done(action, reply, { ...details?.(amount ?? 0), ...(starts && { starts }) })
  const isSure = !rest.length && !command.isGuess && !isTalk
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

/** «Не надо», «не запускай», «рано», «подожди начинать», but not «дилер не успевает» or «подожди, поставь на паузу». */
const isForbidden = (words: HeardWord[]) =>
  has(words, 'against') ||
  words.some(({ text }, at) => {
    const next = words[at + 1]
    if (/^(подожди|погоди)(те)?$/.test(text)) return next && /^с$|^ставить$|[ая]ть$/.test(next.text)
    return text === 'не' && next?.meanings.length
  })

/** Whoever says «запустили», «закончился», «остановлен» or «на паузе» tells of something. «Продли» is a command. */
const TOLD = /((?<!прод)л[аио]?|с[ья]|[лшщ]ен[аоы]?|паузе)$/
const DEEDS: Meaning[] = ['start', 'stop', 'pause', 'resume', 'off', 'finish', 'add', 'put', 'make']
const ORDERS: Meaning[] = [...DEEDS.filter((one) => one !== 'pause'), 'go', 'urge']

const isOrder = ({ text, meanings }: HeardWord) =>
  meanings.some((one) => ORDERS.includes(one) && !(TOLD.test(text) && DEEDS.includes(one)))

/** What may stand beside any command. */
const ANYWHERE: Meaning[] = ['company', 'state', 'put', 'make', 'tournament']

/** The command that explains most of the words, its amount, and what it leaves over. */
function findMeant(words: HeardWord[], isQuestion: boolean) {
  const fitting = commands.flatMap((command) => {
    const { needs, takes = [], takesNames, ask, deed } = command
    if (isQuestion && (deed || takesNames)) return []
    if (!needs.every((need) => [need].flat().some((one) => has(words, one)))) return []
    // «Таймер двадцать» are minutes, but «плюс один уровень» aren't.
    const time = command.amount === 'minutes' ? words.find(({ minutes }) => minutes) : undefined
    const isNumber = command.amount === 'number' || (command.amount && !has(words, 'level'))
    const counted = time ?? (isNumber ? words.find(({ number }) => number !== undefined) : undefined)
    if (command.amount && !counted && !ask) return []
    const known = new Set<Meaning>([...needs.flat(), ...takes, ...ANYWHERE])
    if (!deed) known.add('show').add('tell').add('ask')
    const rest = words.filter((word) => {
      const isTold = deed && TOLD.test(word.text)
      const isName = takesNames && word.meanings.every((one) => one === 'past')
      const isKnown = word.meanings.some((one) => known.has(one) && !(isTold && DEEDS.includes(one)))
      return word !== counted && !isName && !isKnown
    })
    if (command.isAlone && rest.length) return []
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
