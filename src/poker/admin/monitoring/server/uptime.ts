/**
 * Words a number of seconds as days, hours and minutes, without leading zero units or the seconds
 * left over.
 */
const MINUTE = 60
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

/** 93 784 seconds are 1d 2h 3m. */
export function formatUptime(seconds: number): string {
  const days = Math.floor(seconds / DAY)
  const hours = Math.floor((seconds % DAY) / HOUR)
  const minutes = `${Math.floor((seconds % HOUR) / MINUTE)}m`
  if (days) return `${days}d ${hours}h ${minutes}`
  return hours ? `${hours}h ${minutes}` : minutes
}
