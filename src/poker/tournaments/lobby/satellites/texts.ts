/** What the two lobbies say about the same events. */
export interface LobbyTexts {
  noPlayer: string
  noSeat: string
  /** Only the phone's lobby says it: the other one opens the table in a window of its own. */
  entered?: (table: string, seat: number) => string
  noTables: string
  watching?: (table: string) => string
  watchingFailed: string
  enteredLate: (table: string | null) => string
  registrationFailed: string
}

export const PHONE_TEXTS: LobbyTexts = {
  noPlayer: 'Необходимо войти в систему',
  noSeat: 'Стол ещё не назначен. Подождите начала турнира.',
  entered: (table, seat) => `Стол: ${table}, место ${seat}`,
  noTables: 'Нет активных столов для наблюдения',
  watching: (table) => `Наблюдение: ${table}`,
  watchingFailed: 'Ошибка открытия режима наблюдения',
  enteredLate: (table) => `Поздняя регистрация успешна! Ваш стол: ${table ?? 'назначен'}`,
  registrationFailed: 'Не удалось зарегистрироваться',
}

export const DESKTOP_TEXTS: LobbyTexts = {
  noPlayer: 'Необходимо войти',
  noSeat: 'Стол ещё не назначен',
  noTables: 'Нет активных столов',
  watchingFailed: 'Ошибка открытия стола',
  enteredLate: () => 'Поздняя регистрация успешна!',
  registrationFailed: 'Ошибка регистрации',
}
