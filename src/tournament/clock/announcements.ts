import { counted, FOR_MINUTES, formatNumber, MINUTES, plural } from '@/ui/text/format.ts'
import { wholeMinutes } from '../structures/levels/levels.ts'
import type { ClockLevel } from './clock.ts'

type Forms = readonly [one: string, few: string, many: string]

const SECONDS: Forms = ['секунда', 'секунды', 'секунд']
/** After «на» and «через». */
const FOR_SECONDS: Forms = ['секунду', 'секунды', 'секунд']

const inWords = (minuteForms: Forms, secondForms: Forms) => (seconds: number) => {
  const whole = Math.round(seconds)
  const minutes = wholeMinutes(whole)
  const parts = [minutes && counted(minutes, minuteForms), whole % 60 && counted(whole % 60, secondForms)]
  return parts.filter(Boolean).join(' ') || counted(0, secondForms)
}

/** «1 минута 30 секунд», as what is left. */
export const leftText = inWords(MINUTES, SECONDS)
/** «1 минуту 30 секунд», as what is added, or begins «через». */
export const timeText = inWords(FOR_MINUTES, FOR_SECONDS)

const SPELLED = ['', 'одна', 'две', 'три', 'четыре']

/** A speaking voice reads small digits in the wrong gender, so these are written out. */
const spoken = (count: number, forms: Forms) => `${SPELLED[count] || count} ${plural(count, forms)}`

const minutesOf = (level: ClockLevel) => wholeMinutes(level.duration ?? 0)

const anteOf = ({ ante }: ClockLevel) => (ante > 0 ? `, анте ${ante}` : '')

export const spokenBlinds = (level: ClockLevel) =>
  `малый блайнд ${level.small_blind}, большой блайнд ${level.big_blind}${anteOf(level)}`
const blindsOf = (level: ClockLevel) => spokenBlinds(level).replace('м', 'М')

/** The fixed warnings before a level ends, and the switch of each in the voice settings. */
const WARNINGS = [
  {
    seconds: 300,
    setting: 'five_minutes',
    text: 'Внимание! До окончания уровня осталось пять минут.',
  },
  {
    seconds: 120,
    setting: 'two_minutes',
    text: 'Внимание! До окончания уровня остались две минуты. Скоро блайнд ап!',
  },
  {
    seconds: 60,
    setting: 'one_minute',
    text: 'Внимание! До окончания уровня осталась одна минута. Готовьтесь к повышению блайндов!',
  },
  {
    seconds: 30,
    setting: 'thirty_seconds',
    text: 'Внимание! До окончания уровня осталось тридцать секунд!',
  },
  {
    seconds: 10,
    setting: 'ten_seconds',
    text: 'Внимание! До окончания уровня осталось десять секунд!',
  },
] as const

export type WarningSwitches = Partial<Record<(typeof WARNINGS)[number]['setting'], boolean>>

/** A director's own text for a moment before the level ends. */
export interface OwnWarning {
  seconds: number
  message: string
}

/** The moments at which a clock asks for a time warning. */
export const warningMoments = (own: readonly OwnWarning[] = []): number[] => [
  ...new Set([...WARNINGS.map(({ seconds }) => seconds), ...own.map(({ seconds }) => seconds)]),
]

/** A warning given in this countdown. */
export interface GivenWarning {
  level: number | null
  seconds: number
}

const FORGOTTEN_ABOVE = 60

/**
 * The warning that falls due as the clock goes from one figure to the next. One skipped second is made up
 * for; a jump past the moment is not announced, nor is a moment that a corrected clock passes again.
 */
export function findDueWarning(
  before: number,
  after: number,
  level: number | null,
  moments: readonly number[],
  given: GivenWarning | null,
): GivenWarning | null {
  const seconds = moments.find((moment) => before > moment && (after === moment || after === moment - 1))
  if (seconds === undefined) return null
  return given?.level === level && given.seconds === seconds ? null : { level, seconds }
}

/** Once well above a warning again, by added time, the clock may give it anew. */
export const rememberWarning = (given: GivenWarning | null, secondsLeft: number) =>
  given && secondsLeft > given.seconds + FORGOTTEN_ABOVE ? null : given

/** What to say with so many seconds left; null when the settings keep it silent. */
export function timeWarningText(
  seconds: number,
  switches: WarningSwitches | null,
  own: readonly OwnWarning[] = [],
): string | null {
  const fixed = WARNINGS.find((warning) => warning.seconds === seconds)
  if (fixed && switches?.[fixed.setting] !== true) return null
  const text = own.find((warning) => warning.seconds === seconds)?.message ?? fixed?.text
  if (text) return text
  const minutes = wholeMinutes(seconds)
  const amount = minutes > 0 ? spoken(minutes, MINUTES) : spoken(seconds, SECONDS)
  return `Внимание! До окончания уровня осталось ${amount}.`
}

/** In a break: it is no level that ends, and blinds have nothing to do with it. */
export const tellOfBreak = (warning: string) =>
  warning
    .replace('окончания уровня', 'окончания перерыва')
    .replace(/ (Скоро блайнд ап|Готовьтесь к повышению блайндов)!$/, '')

/** Ten seconds before the end of a level. */
export function nextLevelText(next: ClockLevel | undefined): string {
  if (!next) return 'Внимание! Через 10 секунд время уровня истекает'
  if (next.is_break)
    return `Внимание! Через 10 секунд начинается перерыв на ${counted(minutesOf(next), FOR_MINUTES)}`
  return `Внимание! Через 10 секунд переход на уровень ${next.level}. ${blindsOf(next)}`
}

export const levelStartText = (level: ClockLevel) =>
  `Новый уровень ${level.level}! ${blindsOf(level)}. Блайнды повышены, удачи игрокам!`

export const breakStartText = (minutes: number) =>
  `Внимание! Начинается перерыв на ${counted(minutes, FOR_MINUTES)}. Игроки могут отдохнуть и восстановить силы.`

export const BREAK_END_TEXT = 'Перерыв окончен! Игроки, займите свои места. Игра возобновляется!'

export const eliminationText = (name: string, place: number) =>
  `Игрок ${name} покидает турнир на ${place} месте. Спасибо за участие!`

export const LAST_PLAYER_TEXT = 'Внимание! Остался последний игрок. Турнир готов к завершению!'

export const chipCountText = (totalChips: number, averageStack: number) =>
  `Статистика турнира: общий банк фишек ${formatNumber(totalChips)}, средний стек ${formatNumber(Math.round(averageStack))} фишек.`
