/** Clubs live by Moscow's clock, wherever the server stands. */
const inMoscow = (parts: Intl.DateTimeFormatOptions) => {
  const format = new Intl.DateTimeFormat('ru-RU', {
    timeZone: 'Europe/Moscow',
    day: 'numeric',
    month: 'long',
    ...parts,
  })
  return (time: string) => format.format(new Date(time))
}

/** 1 мая в 19:00 */
export const formatMoscowTime = inMoscow({ hour: '2-digit', minute: '2-digit' })
/** 1 мая 2026 г. */
export const formatMoscowDate = inMoscow({ year: 'numeric' })
