/** Digits and «+» only; no country code is added. */
export const normalizePhone = (phone: string) => phone.replace(/[^\d+]/g, '')

/** A Russian number has ten digits behind its 7 or 8; others end where something else than a number begins. */
const PHONE = /(?:\+?7|8)(?:[\s()\p{Pd}.]*\d){10}|\+?\d(?:[\s()\p{Pd}.]*\d){4,}/u

/** No number is longer: two stand there with nothing between them. */
const MOST_DIGITS = 15

/**
 * The first number of a cell that may hold several, or words beside it; empty where there is none. Some programs write
 * «9161234567.0».
 */
export function firstPhone(typed: string): string {
  const phone = PHONE.exec(typed.replace(/\.0$/, ''))?.[0] ?? ''
  return phone.replace(/\D/g, '').length > MOST_DIGITS ? '' : phone
}

/** «@Ivan», «ivan » and «https://t.me/ivan» are one person. */
export const normalizeTelegramUsername = (username: string) =>
  username
    .trim()
    .replace(/^(@|(https?:\/\/)?(t|telegram)\.me\/@?)|[/?].*$/gi, '')
    .toLowerCase()

/** A Telegram name or number as it was written, empty where something else stands. */
export const readTelegram = (typed: string) =>
  /^(?!(none|null)$)[a-z\d_]{4,32}$/.test(normalizeTelegramUsername(typed)) ? typed : ''

/** The first address of a cell, without what stands around it. */
export const firstEmail = (typed: string) =>
  /[^\s@,;:<>()"]+@[^\s@,;:<>()"]*[^\s@,;:<>()".]/.exec(typed)?.[0] ?? ''
