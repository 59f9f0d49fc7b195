/** Digits and «+» only; no country code is added. */
export const normalizePhone = (phone: string) => phone.replace(/[^\d+]/g, '')

/** «@Ivan» and «ivan » are one person. */
export const normalizeTelegramUsername = (username: string) => username.replace(/^@/, '').trim().toLowerCase()

/** The dialog that adds somebody to the club begins with this. */
export const EMPTY_CLUB_PLAYER = {
  name: '',
  phone: '',
  email: '',
  telegram_username: '',
  games_played: 0,
  wins: 0,
  top3: 0,
  elo_rating: 100,
}

type ClubPlayerField = keyof typeof EMPTY_CLUB_PLAYER

const HEADERS: Record<ClubPlayerField, readonly string[]> = {
  name: ['покерный ник', 'имя', 'name', 'игрок', 'фио', 'никнейм', 'nickname', 'ник'],
  phone: ['телефон', 'phone', 'тел'],
  email: ['email', 'почта', 'e-mail'],
  telegram_username: ['telegram', 'телеграм', 'tg', 'username'],
  games_played: ['турниры', 'турниров', 'games', 'игры', 'игр'],
  wins: ['победы', 'wins', 'побед', '1 место'],
  top3: ['топ-3', 'top3', 'top 3', 'топ3', 'призовые места'],
  elo_rating: ['рейтинг', 'elo', 'rating', 'эло'],
}

/** The field that a column of an imported table fills, by its header in small letters without spaces around it. */
export const PLAYER_IMPORT_COLUMN_ALIASES: ReadonlyMap<string, ClubPlayerField> = new Map(
  (Object.keys(HEADERS) as ClubPlayerField[]).flatMap((field) =>
    HEADERS[field].map((header) => [header, field] as const),
  ),
)
