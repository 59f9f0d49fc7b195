/** Clubs live by Moscow's clock, wherever the server stands. */
export const formatMoscowTime = (time: string) =>
  new Date(time).toLocaleString('ru-RU', {
    timeZone: 'Europe/Moscow',
    day: 'numeric',
    month: 'long',
    hour: '2-digit',
    minute: '2-digit',
  })
