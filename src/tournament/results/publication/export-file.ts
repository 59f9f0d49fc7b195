/** The lists of an export and what they are called. */
export const EXPORTED = {
  tournaments: 'турниры',
  players: 'игроки',
  registrations: 'регистрации',
  blindLevels: 'уровни',
  gameResults: 'результаты',
} as const

/** How many rows an exported file holds, list by list; undefined when the text is no such file. */
export function countExported(text: string): { name: string; count: number }[] | undefined {
  try {
    const file = JSON.parse(text)
    const lists = Object.entries(EXPORTED).filter(([key]) => Array.isArray(file[key]))
    return lists.length ? lists.map(([key, name]) => ({ name, count: file[key].length })) : undefined
  } catch {
    return undefined
  }
}
