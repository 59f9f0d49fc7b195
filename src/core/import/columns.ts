/** The names that a column may have at its head, in any case and in both languages. */
export type ColumnNames<Field extends string> = Record<Field, readonly string[]>

/** «Тел.», «Рейтинг (ELO)» and «топ-3»: signs don't matter. */
const plainName = (name: string) =>
  name
    .toLowerCase()
    .replaceAll('ё', 'е')
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim()

/** Where each field stands; of several columns with its names the first from the left. */
export function findColumns<Field extends string>(header: readonly string[], names: ColumnNames<Field>) {
  const found = header.map(plainName)
  const fields = Object.entries(names) as [Field, readonly string[]][]
  return Object.fromEntries(
    fields.flatMap(([field, known]) => {
      const wanted = new Set(known.map(plainName))
      const column = found.findIndex((name) => wanted.has(name))
      return column < 0 ? [] : [[field, column]]
    }),
  ) as Partial<Record<Field, number>>
}

/** The headings of the columns that nothing is taken from, as far as they have names. */
export const findUnusedColumns = (header: readonly string[], used: Iterable<number | undefined>) => {
  const taken = new Set(used)
  return header.filter((name, column) => /\p{L}/u.test(name) && !taken.has(column))
}

/** What the columns with players, ratings and Telegram names may be called. */
export const NICK_HEADINGS = ['покерный ник', 'никнейм', 'nickname', 'ник', 'ник игрока']
export const NAME_HEADINGS = [
  ...NICK_HEADINGS,
  ...['имя', 'name', 'игрок', 'фио', 'player', 'участник', 'имя игрока', 'фио игрока'],
  ...['фамилия имя', 'имя фамилия', 'фамилия и имя', 'имя и фамилия', 'фамилия имя отчество'],
  ...['nick', 'full name', 'first name', 'псевдоним'],
]

/** Where the names stand. Of first names alone many would be the same, so a surname beside them is wanted, too. */
export function findNameColumns(header: readonly string[]) {
  const { name, surname } = findColumns(header, { name: NAME_HEADINGS, surname: ['фамилия', 'last name'] })
  const isFirstName = name !== undefined && /^\s*(имя|name|first.name)\s*$/i.test(header[name] ?? '')
  return { name, surname: isFirstName ? surname : undefined }
}

/** The product's own lists call them «Рейтинг ELO» or «RPS». */
export const RATING_HEADINGS = [
  'рейтинг',
  'elo',
  'rating',
  'эло',
  'рейтинг elo',
  'рейтинг эло',
  'elo рейтинг',
  'rps',
  'рейтинг rps',
]

export const TELEGRAM_HEADINGS = [
  'telegram',
  'телеграм',
  'tg',
  'username',
  'телеграмм',
  'тг',
  'telegram username',
  'ник в telegram',
  'ник в телеграм',
  'ник telegram',
  'ник в тг',
  'telegram id',
  'id telegram',
]
