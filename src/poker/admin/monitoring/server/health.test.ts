/*
 * Checks how uptimes are worded, and that raiseAlert drops repeats and cuts its list.
 */
import { expect, it } from 'vitest'
import { type Alert, raiseAlert } from './alerts.ts'
import { formatUptime } from './uptime.ts'

it.each([
  [59, '0m'],
  [3600, '1h 0m'],
  [93_784, '1d 2h 3m'],
])('%i seconds read %s', (seconds, text) => {
  expect(formatUptime(seconds)).toBe(text)
})

it('says the same thing once in half a minute, and keeps the last hundred', () => {
  let alerts: Alert[] = []
  const raise = (message: string, at: number) => {
    alerts = raiseAlert(alerts, 'warning', message, at)
  }
  raise('slow', 0)
  raise('slow', 29_999)
  raise('slower', 29_999)
  // Exactly 30 000 ms after the first 'slow' it counts as new, since the comparison is strict.
  raise('slow', 30_000)
  expect(alerts.map(({ message, at }) => `${message} ${at}`)).toEqual([
    'slow 30000',
    'slower 29999',
    'slow 0',
  ])
  // A hundred alerts push out the three before them, so the oldest left is 100000.
  for (let at = 100_000; at < 100_100; at++) raise(`${at}`, at)
  expect(alerts).toHaveLength(100)
  expect(alerts.at(-1)?.message).toBe('100000')
})
