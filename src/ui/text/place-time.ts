import dayjs from 'dayjs'
import { isNear } from './format.ts'

/** What is played at a place. */
export interface Played {
  start_time: string
  /** Play may begin earlier than it was planned. */
  started_at?: string | null
  /** That of the place; empty means Moscow. */
  time_zone?: string | null
}

const HOUR_MS = 3_600_000

/** A few minutes early, everybody still knows it by the time that was planned. */
export const startOf = ({ start_time, started_at }: Played) =>
  started_at && Date.parse(start_time) - Date.parse(started_at) >= HOUR_MS ? started_at : start_time

export const MOSCOW = 'Europe/Moscow'
const TIME = { hour: '2-digit', minute: '2-digit' } as const

const write = (at: Date, timeZone: string, parts: Intl.DateTimeFormatOptions) =>
  new Intl.DateTimeFormat('ru-RU', { ...parts, timeZone }).format(at)

/** Some browsers name cities in English only. */
const CITIES: Record<string, string> = {
  [MOSCOW]: 'Москва',
  'Europe/Kaliningrad': 'Калининград',
  'Europe/Astrakhan': 'Астрахань',
  'Europe/Samara': 'Самара',
  'Europe/Saratov': 'Саратов',
  'Europe/Ulyanovsk': 'Ульяновск',
  'Asia/Yekaterinburg': 'Екатеринбург',
  'Asia/Omsk': 'Омск',
  'Asia/Barnaul': 'Барнаул',
  'Asia/Krasnoyarsk': 'Красноярск',
  'Asia/Novokuznetsk': 'Новокузнецк',
  'Asia/Novosibirsk': 'Новосибирск',
  'Asia/Tomsk': 'Томск',
  'Asia/Irkutsk': 'Иркутск',
  'Asia/Chita': 'Чита',
  'Asia/Yakutsk': 'Якутск',
  'Asia/Vladivostok': 'Владивосток',
  'Asia/Magadan': 'Магадан',
  'Asia/Sakhalin': 'Сахалин',
  'Asia/Kamchatka': 'Камчатка',
  'Asia/Anadyr': 'Анадырь',
  'Asia/Almaty': 'Алматы',
}

/** A zone by its place, as people call it: Владивосток. */
export const namePlace = (timeZone: string) =>
  CITIES[timeZone] ??
  new Intl.DateTimeFormat('ru-RU', { timeZone, timeZoneName: 'shortGeneric' })
    .formatToParts()
    .find(({ type }) => type === 'timeZoneName')?.value ??
  timeZone

/** Clocks of both places show the same at that moment. */
export const haveSameClock = (one: string, other: string, at = dayjs().toDate()) =>
  write(at, one, TIME) === write(at, other, TIME)

/** One that this machine hasn't heard of yet counts as Moscow's: the text about one club mustn't stop those of others. */
export function knownZone(timeZone: string): string {
  try {
    write(new Date(0), timeZone, {})
    return timeZone
  } catch {
    return MOSCOW
  }
}

/**
 * When something begins, for texts that many people get: by the clock of the place where it is played. A time without
 * a name is Moscow's, as everywhere in Russia; any other clock is named, since the text may be read elsewhere.
 */
const tellStart = (parts: Intl.DateTimeFormatOptions) => (played: Played) => {
  const at = new Date(startOf(played))
  const zone = knownZone(played.time_zone ?? MOSCOW)
  const isNamed = parts.hour && !haveSameClock(zone, MOSCOW, at)
  const year = parts.day && !isNear(at) && ({ year: 'numeric' } as const)
  return write(at, zone, { ...parts, ...year }) + (isNamed ? ` (${namePlace(zone)})` : '')
}

/** 20:00 (Владивосток) */
export const tellStartTime = tellStart(TIME)
/** 1 мая в 19:00 */
export const tellStartMoment = tellStart({ day: 'numeric', month: 'long', ...TIME })
/** 1 мая, 19:00 */
export const tellShortStart = tellStart({ day: 'numeric', month: 'short', ...TIME })
/** 1 мая 2026 г. */
export const tellStartDate = tellStart({ day: 'numeric', month: 'long', year: 'numeric' })
/** 01.05 */
export const tellStartDay = tellStart({ day: '2-digit', month: '2-digit' })
