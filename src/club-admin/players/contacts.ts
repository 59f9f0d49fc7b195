/** Digits and «+» only; no country code is added. */
export const normalizePhone = (phone: string) => phone.replace(/[^\d+]/g, '')

/** «@Ivan» and «ivan » are one person. */
export const normalizeTelegramUsername = (username: string) => username.replace(/^@/, '').trim().toLowerCase()
