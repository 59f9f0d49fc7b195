/*
 * Checks the kept time against a simulated device, for which the true time is known. Its actions
 * change three numbers, from which both clocks are read; `ask` and `hearDate` then hand over what
 * a backend would have said at that moment, and `error` compares the result with the truth. No
 * real clock or timer takes part.
 */
import { expect, it } from 'vitest'
import { createKeptTime } from './kept-time.ts'

const SECOND = 1000
const MINUTE = 60 * SECOND
const HOUR = 60 * MINUTE
const EVENING = Date.UTC(2030, 0, 1, 18)

/** A device whose clock is ahead by so much, and which knew an offset from an earlier page. */
function openDevice(aheadAtFirst = 0, offset = 0) {
  // `now` is the true time, `ahead` how far the device's clock differs from it, and `slept` what
  // the steady clock has missed. Half an hour of sleep moves `device` by 30 minutes and `steady`
  // by nothing, which is the jump that raises doubt.
  let [now, ahead, slept] = [EVENING, aheadAtFirst, 0]
  const read = () => ({ steady: now - EVENING - slept, device: now + ahead })
  const time = createKeptTime(read, offset)
  return {
    time,
    /** How far the page's time is from the truth. */
    error: () => Math.abs(time.now() - now),
    pass(ms: number) {
      now += ms
    },
    sleep(ms: number) {
      now += ms
      slept += ms
    },
    setClock(next: number) {
      ahead = next
    },
    /** The answer is on its way for so long, and `meanwhile` something may happen. */
    ask(trip = 40, meanwhile = () => {}) {
      // The backend reads its clock halfway, just where `hearAnswer` assumes it, so an even trip
      // leaves no error. `meanwhile` lengthens only the way back.
      const askedAt = read()
      now += trip / 2
      const backendTime = now
      meanwhile()
      now += trip / 2
      time.hearAnswer(backendTime, askedAt)
    },
    hearDate(cachedFor = 0) {
      const date = Math.floor((now - cachedFor) / SECOND) * SECOND
      time.hearDate(date, read())
    },
  }
}
type Device = ReturnType<typeof openDevice>

it.each<[string, (device: Device) => void, corrections: number]>([
  ['put right', (device) => device.setClock(0), 0],
  ['put wrong', (device) => device.setClock(-20 * MINUTE), 0],
  ['asleep for half an hour', (device) => device.sleep(HOUR / 2), 0],
  [
    'asleep, and put right as it wakes',
    (device) => {
      device.sleep(HOUR / 2)
      device.setClock(0)
    },
    0,
  ],
])(
  'a device three hours slow, %s, has the right time again once the backend was asked',
  (_, act, corrections) => {
    const device = openDevice(-3 * HOUR)
    device.ask()
    device.pass(HOUR)
    // The first answer already counted as a correction, since the guess was three hours off.
    const before = device.time.corrections()
    expect(device.time.isInDoubt()).toBe(false)
    act(device)
    expect(device.time.isInDoubt()).toBe(true)
    device.ask()
    expect([device.time.isInDoubt(), device.error()]).toEqual([false, 0])
    expect(device.time.corrections() - before).toBe(corrections)
  },
)

it('takes the time from the quickest answer, and from none during which the device slept', () => {
  const device = openDevice(-HOUR)
  device.ask(40)
  // Takes 5500 ms with the backend's time at 2000, so the assumed middle of 2750 is 750 ms off.
  // The earlier answer is still good to about 21 ms and stays.
  device.ask(4000, () => device.pass(1500))
  expect(device.error()).toBe(0)
  device.ask(40, () => device.sleep(HOUR))
  expect(device.time.isInDoubt()).toBe(true)
  device.ask(900)
  expect(device.error()).toBe(0)
})

it('knows the second from the date of any answer, whatever a cache says', () => {
  const device = openDevice(5 * MINUTE)
  device.hearDate()
  for (const cachedFor of [0, 10 * MINUTE, 0]) {
    // The 300 ms add up: the last date is cut by 900 ms, and being earlier than what is known, it
    // is ignored.
    device.pass(MINUTE + 300)
    device.hearDate(cachedFor)
    expect(device.error()).toBeLessThanOrEqual(SECOND)
  }
  // The exact time is not given up for it.
  device.ask()
  device.pass(SECOND / 2)
  device.hearDate()
  expect(device.error()).toBe(0)
})

it('opened without a connection, goes by what it knew of its clock, and says later how wrong that was', () => {
  const device = openDevice(-3 * HOUR, 3 * HOUR)
  expect(device.error()).toBe(0)
  device.sleep(HOUR)
  device.time.takeForSleep()
  expect(device.error()).toBe(0)
  device.ask()
  expect(device.time.corrections()).toBe(0)

  // The clock was put right since the offset was stored, so the guess runs three hours ahead until
  // the answer.
  const repaired = openDevice(0, 3 * HOUR)
  repaired.ask()
  expect([repaired.error(), repaired.time.corrections(), repaired.time.guessWasWrongBy()]).toEqual([
    0,
    1,
    -3 * HOUR,
  ])
})
