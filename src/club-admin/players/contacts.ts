/** Digits and «+» only; no country code is added. */
export const normalizePhone = (phone: string) => phone.replace(/[^\d+]/g, '')

/** The first number of a cell that may hold several. */
export const firstPhone = (phones: string) => /^\+?[^+;,/]*/.exec(phones)?.[0].trim() ?? ''

/** «@Ivan», «ivan » and «https://t.me/ivan» are one person. */
export const normalizeTelegramUsername = (username: string) =>
  username
    .trim()
    .replace(/^(@|(https?:\/\/)?(t|telegram)\.me\/@?)|[/?].*$/gi, '')
    .toLowerCase()
