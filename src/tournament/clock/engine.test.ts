/*
 * Plays a tournament clock in simulated time and checks that several devices agree on it and on
 * who drives it. A test opens a hall, dispatches taps or messages to its devices, lets seconds go
 * by with `hall.pass`, and compares what they show with the record. The passes between a tap and a
 * check give messages and writes time to arrive. The last test mixes taps, absences and losses by
 * seeded draws.
 */
import { expect, it } from 'vitest'
import { CLUB_SCREEN, DIRECTOR_PAGE } from './screens.ts'
import { level, openHall } from './simulation.ts'

type Hall = ReturnType<typeof openHall>
type HallDevice = ReturnType<Hall['open']>

/**
 * Two hours use up six levels; the seventh keeps the long test clear of what follows the last one.
 */
const LEVELS = [1, 2, 3, 4, 5, 6, 7].map((number) => level(number, 1200))

const isCounting = ({ state }: HallDevice) => state.record.level_started_at !== null

/** How far, in seconds, the devices are from what the record says. */
function errorOf(hall: Hall, ...devices: HallDevice[]): number {
  const stored = hall.stored()
  const errors = devices.map((device) => {
    const { level, seconds } = device.shown()
    // Another level counts as infinitely wrong, so the right seconds in the wrong level pass no
    // bound.
    return level === stored.level ? Math.abs(seconds - stored.seconds) : Number.POSITIVE_INFINITY
  })
  return Math.max(...errors)
}

/** A hall one minute into the first level, which the laptop drives. */
function openRunningHall() {
  const hall = openHall({ levels: LEVELS })
  const [laptop, tablet, phone] = [hall.open('laptop'), hall.open('tablet'), hall.open('phone')]
  laptop.dispatch({ type: 'stepStatus', step: 'start' })
  hall.pass(60)
  return { hall, laptop, tablet, phone }
}

it('keeps every screen right for two hours, over a lossy network and with device clocks a minute off', () => {
  const hall = openHall({ levels: LEVELS, loss: 0.2 })
  // The clocks of laptop and phone are 121 s apart, so a time taken over unadjusted would break
  // the bounds below.
  const devices = [
    hall.open('laptop', { skew: 60_000 }),
    hall.open('tablet', { screen: DIRECTOR_PAGE }),
    hall.open('phone', { isPhone: true, skew: -61_000 }),
  ]
  devices[0]?.dispatch({ type: 'stepStatus', step: 'start' })
  hall.pass(2)

  // The bounds allow for moments only: one second off for each of the five level changes, and
  // three seconds with no controller or more than one.
  let secondsOff = 0
  let secondsContested = 0
  // With the 2 s above this makes 7192 s. Five level changes hold 0 for ZERO_MS each, 1.5 s in
  // all, so level six ends at 7201.5 and 9.5 s are left, shown as 10.
  hall.pass(7190, () => {
    if (errorOf(hall, ...devices) > 1) secondsOff++
    if (hall.controllers().length !== 1) secondsContested++
  })
  // A change of level may be seen a moment earlier here than there.
  expect(secondsOff).toBeLessThanOrEqual(5)
  expect(secondsContested).toBeLessThanOrEqual(3)
  // Ten seconds before the end of the sixth level, and the moments at zero.
  expect(hall.stored()).toEqual({ level: 6, seconds: 10 })

  // Summed over all devices, since the clock may change hands. Only a controller asks for saves:
  // `showTime` does so when the seconds left reach a multiple of 30, as from 1171 to 1170, but not
  // at 0, which makes 39 a level.
  const count = (device: HallDevice, type: string) =>
    device.effects.filter((effect) => effect.type === type).length
  // Five warnings a level on each device; whoever drives the clock also announces the new levels.
  const announced = devices.map((device) => count(device, 'announce'))
  expect(announced.reduce((sum, each) => sum + each)).toBe(3 * 6 * 5 + 5)
  // At 1170, 1140 … 30 seconds left of each level.
  expect(devices.reduce((sum, device) => sum + count(device, 'persistTimerRemaining'), 0)).toBe(6 * 39)
})

// The number is the second after its opening in which the page takes over; one second earlier
// nobody may drive yet.
it.each([
  ['desktop in the club', CLUB_SCREEN, false, 2],
  ['phone in the club', CLUB_SCREEN, true, 9],
  ['director page', DIRECTOR_PAGE, true, 4],
])('a %s alone with a running clock soon drives it', (_, screen, isPhone, seconds) => {
  const { hall, laptop, tablet, phone } = openRunningHall()
  // `controllers()` leaves out devices that are not there, so the laptop's old control does not
  // show in the empty list below.
  for (const device of [laptop, tablet, phone]) device.isThere = false
  const page = hall.open('page', { screen, isPhone })
  expect(errorOf(hall, page)).toBeLessThanOrEqual(1)
  hall.pass(seconds - 1)
  expect(hall.controllers()).toEqual([])
  hall.pass(1)
  expect(hall.controllers()).toEqual(['page'])
})

it('hands the clock on when the controlling page falls silent or closes, and to no late joiner', () => {
  const { hall, laptop, tablet, phone } = openRunningHall()
  expect(tablet.state.control.controllerInfo).toBe('laptop')
  laptop.isThere = false
  hall.pass(8)
  expect(hall.controllers()).toHaveLength(1)
  expect(errorOf(hall, tablet, phone)).toBeLessThanOrEqual(1)

  // Which follower takes over is left open; the test goes on with whoever did.
  const [heir, last] = hall.controllers()[0] === 'tablet' ? [tablet, phone] : [phone, tablet]
  const late = hall.open('late')
  expect(errorOf(hall, late)).toBeLessThanOrEqual(1)
  hall.pass(10)
  late.close()
  hall.pass(2)
  expect(hall.controllers()).toEqual([heir.id])
  heir.close()
  hall.pass(1)
  expect(hall.controllers()).toEqual([last.id])
  // The new controller ends the level as the old one would have.
  hall.pass(1200)
  // By now 1281 s have passed since the start: beyond the change at 1200.3, short of the next.
  expect(hall.stored().level).toBe(2)
})

it('a device that slept for an hour follows what happened meanwhile', () => {
  const { hall, laptop, tablet } = openRunningHall()
  laptop.isThere = false
  hall.pass(3600)
  // The laptop fell asleep as the driver. This tap hands the clock to the tablet and changes the
  // time left, so an old state written by the waking laptop would show in `level_started_at`.
  tablet.dispatch({ type: 'addTime', seconds: 120 })
  hall.pass(2)
  const stored = hall.row.level_started_at

  laptop.comeBack()
  hall.pass(3)
  expect(errorOf(hall, laptop, tablet)).toBeLessThanOrEqual(1)
  expect(hall.controllers()).toEqual(['tablet'])
  expect(hall.row.level_started_at).toBe(stored)
})

it('two devices that both drive the clock agree on one within seconds, for good', () => {
  const { hall, laptop, tablet } = openRunningHall()
  // With every message lost, a follower takes the driver for silent and starts to drive as well.
  hall.loss = 1
  hall.pass(20)
  expect(hall.controllers().length).toBeGreaterThan(1)
  tablet.dispatch({ type: 'nextLevel' })
  hall.pass(5)

  hall.loss = 0
  hall.pass(3)
  // Checked while the seconds go by, so that even a short relapse into two drivers fails.
  hall.pass(600, () => expect(hall.controllers()).toEqual(['tablet']))
  expect(errorOf(hall, laptop, tablet)).toBeLessThanOrEqual(1)
  expect(hall.stored().level).toBe(2)
})

it('taps of two directors at the same moment count once', () => {
  const { hall, laptop, tablet } = openRunningHall()
  const tapTogether = (type: 'toggle' | 'nextLevel') => {
    // No time passes between the two taps. On hearing the laptop's broadcast, `step` notes that
    // the level or the running state has just turned, and drops the tablet's tap because it comes
    // within REACTION_MS. Otherwise the level would be 3, and the second toggle would start the
    // clock again.
    laptop.dispatch({ type })
    const told = laptop.effects.findLast((effect) => effect.type === 'broadcast')
    tablet.dispatch({ type: 'stateHeard', payload: told?.state })
    tablet.dispatch({ type })
    hall.pass(2)
  }
  tapTogether('nextLevel')
  expect(hall.stored().level).toBe(2)
  tapTogether('toggle')
  expect([laptop, tablet].map(isCounting)).toEqual([false, false])
  // A second later the same tap is an answer to what the clock shows.
  tablet.dispatch({ type: 'toggle' })
  hall.pass(2)
  expect([laptop, tablet].map(isCounting)).toEqual([true, true])
})

it('whoever is tapped takes the clock over, and the others follow', () => {
  const { hall, laptop, tablet, phone } = openRunningHall()
  const rowBefore = hall.row
  tablet.dispatch({ type: 'nextLevel' })
  // Heard late, and not to be taken for an answer to the tap.
  tablet.dispatch({ type: 'record', row: rowBefore })
  expect(tablet.shown().level).toBe(2)
  hall.pass(1)
  expect(hall.controllers()).toEqual(['tablet'])
  expect(laptop.shown().level).toBe(2)
  expect(tablet.notices()).toEqual(['Уровень 2'])
  phone.dispatch({ type: 'setLevel', level: 5 })
  // Level 50 lies outside the seven and must change nothing. `setLevel` is not in MEANT_BY, so it
  // is not the reaction time that drops it.
  phone.dispatch({ type: 'setLevel', level: 50 })
  hall.pass(1)
  expect([hall.stored().level, laptop.shown().level]).toEqual([5, 5])

  laptop.dispatch({ type: 'addTime', seconds: -60 })
  hall.pass(1)
  // 1200 less one second, less the 60 tapped off, less another second: 1138.
  expect(Math.abs(phone.shown().seconds - 1138)).toBeLessThanOrEqual(1)

  tablet.dispatch({ type: 'toggle' })
  hall.pass(30)
  expect([laptop, tablet, phone].some(isCounting)).toBe(false)
  const left = hall.stored().seconds
  phone.dispatch({ type: 'toggle' })
  hall.pass(30)
  // The 30 s for which the clock stood must not count, only those since it was started again.
  expect(Math.abs(left - 30 - hall.stored().seconds)).toBeLessThanOrEqual(1)
  expect(errorOf(hall, laptop, tablet, phone)).toBeLessThanOrEqual(1)
})

it('stands while the tournament is paused, whoever paused it', () => {
  const { hall, laptop, tablet, phone } = openRunningHall()
  hall.update({ status: 'paused' })
  hall.pass(2)
  expect(hall.row.level_started_at).toBeNull()
  const left = hall.stored().seconds
  hall.pass(600)
  expect([laptop, tablet, phone].some(isCounting)).toBe(false)
  expect(hall.stored().seconds).toBe(left)

  // Starting the clock ends the pause.
  tablet.dispatch({ type: 'toggle' })
  hall.pass(10)
  expect(hall.row.status).toBe('running')
  expect([laptop, tablet, phone].every(isCounting)).toBe(true)
})

it.each([true, false])(
  'what is tapped without a connection reaches the others afterwards (queue: %s)',
  (hasQueue) => {
    const { hall, laptop } = openRunningHall()
    const tablet = hall.open('cut off', { hasQueue })
    tablet.dispatch({ type: 'nextLevel' })
    hall.pass(5)
    // Offline, unlike away, the tablet still counts as a controller, hence the two expected below.
    tablet.isOnline = false
    // The three taps share one instant: level 3 begins with 1200 s, is stopped there and gets 60
    // more. The 1260 below is exact because the clock stands.
    tablet.dispatch({ type: 'nextLevel' })
    tablet.dispatch({ type: 'stop' })
    tablet.dispatch({ type: 'addTime', seconds: 60 })
    hall.pass(30)
    // Another device has taken the clock over, knowing nothing of it.
    expect(hall.controllers()).toHaveLength(2)
    expect(laptop.shown().level).toBe(2)

    tablet.comeBack()
    hall.pass(10)
    expect(tablet.shown()).toEqual({ level: 3, seconds: 1260 })
    expect(laptop.shown()).toEqual(tablet.shown())
    expect(hall.stored()).toEqual(tablet.shown())
  },
)

it('what failed to reach the record gives way to what others stored since', () => {
  const { hall, laptop, tablet, phone } = openRunningHall()
  tablet.isOnline = false
  tablet.dispatch({ type: 'addTime', seconds: 300 })
  hall.pass(10)
  laptop.dispatch({ type: 'nextLevel' })
  hall.pass(2)
  // With these two gone, the tablet can learn of level 2 only from the record, which its own 300 s
  // must not overwrite.
  for (const device of [laptop, phone]) device.isThere = false
  tablet.comeBack()
  hall.pass(10)
  expect(hall.stored().level).toBe(2)
  expect(errorOf(hall, tablet)).toBeLessThanOrEqual(1)
})

it('a follower that missed a message learns from the record what has happened', () => {
  const { hall, laptop, tablet, phone } = openRunningHall()
  phone.isThere = false
  // The tablet is offline just while the message goes out. `showTime` broadcasts nothing for a
  // standing clock, so the record has to tell the tablet.
  const unheard = (type: 'stop' | 'reset') => {
    tablet.isOnline = false
    laptop.dispatch({ type })
    hall.pass(1)
    tablet.isOnline = true
    hall.pass(35)
    expect(isCounting(tablet)).toBe(false)
    expect(tablet.shown()).toEqual(hall.stored())
  }
  unheard('stop')
  unheard('reset')
  expect(hall.controllers()).toEqual(['laptop'])
})

it('a change that the backend refuses is taken back on all devices, with a word why', () => {
  const { hall, laptop } = openRunningHall()
  const guest = hall.open('guest', { mayWrite: false })
  hall.pass(5)
  guest.dispatch({ type: 'stepStatus', step: 'pause' })
  hall.pass(5)
  expect(guest.notices()).toEqual(['Ошибка'])
  expect(hall.row.status).toBe('running')
  expect(errorOf(hall, laptop, guest)).toBeLessThanOrEqual(1)
  expect([laptop, guest].every(isCounting)).toBe(true)
  expect(hall.controllers()).not.toContain('guest')
})

it.each([
  ['the club screen repeats', CLUB_SCREEN, true],
  ['the director page stops', DIRECTOR_PAGE, false],
])('after a break like after any level the clock goes on; %s the last one', (_, screen, repeats) => {
  const hall = openHall({ levels: [level(1, 60, true), level(2, 60)] })
  const page = hall.open('page', { screen })
  expect(page.shown().seconds).toBe(60)
  page.dispatch({ type: 'start' })
  hall.pass(70)
  expect(hall.row).toMatchObject({ status: 'running', current_level: 2, current_small_blind: 200 })
  // After 130 s the last level is over: two levels of 60 s, each with 0.3 s at zero, end at 120.6.
  // Only now do the two screens differ.
  hall.pass(60)
  expect(page.notices()).toEqual(['Турнир запущен!', 'Уровень 2', screen.lastLevelNotice(3).title])
  expect(isCounting(page)).toBe(repeats)
  expect(hall.stored()).toEqual(page.shown())
})

it('takes nothing from a message that makes no sense', () => {
  const { hall, tablet } = openRunningHall()
  // Lacks `remainingAtStart`, so it is refused as it stands; the copies below add that and spoil
  // something else.
  const standing = { remaining: 5, running: false, level: 1, smallBlind: 1, bigBlind: 2, startedAt: 0 }
  const before = tablet.state
  for (const payload of [
    undefined,
    'stop',
    standing,
    { ...standing, remainingAtStart: 0, remaining: -5 },
    { ...standing, remainingAtStart: 0, level: 1.5 },
    { ...standing, remainingAtStart: 0, running: true },
    { ...standing, remainingAtStart: 600, running: true, startedAt: hall.now() + 1e12 },
  ]) {
    tablet.dispatch({ type: 'stateHeard', payload })
    tablet.dispatch({ type: 'claimHeard', payload })
  }
  tablet.dispatch({ type: 'claimHeard', payload: { deviceId: 'x', deviceLabel: 'x', claimedAt: 1e15 } })
  // `step` copies the state for each event, so whole states would differ anyway; the same record
  // and control objects show that neither was replaced.
  expect(tablet.state.record).toBe(before.record)
  expect(tablet.state.control).toBe(before.control)
})

it('gives the current level its edited length and blinds', () => {
  const { hall, laptop, tablet, phone } = openRunningHall()
  const levels = LEVELS.map((row) => (row.level === 1 ? { ...row, duration: 600, big_blind: 250 } : row))
  for (const device of [laptop, tablet, phone]) device.dispatch({ type: 'levels', levels })
  hall.pass(1)
  expect(hall.row).toMatchObject({ timer_duration: 600, current_big_blind: 250 })
  // Of 1140 s left the new length makes 600, not 540: the minute already played is not taken off.
  expect(hall.stored().seconds).toBe(600)
  expect(errorOf(hall, laptop, tablet, phone)).toBeLessThanOrEqual(1)
})

it('whatever directors, sleep and the network do, all devices end up with one clock', () => {
  const levels = Array.from({ length: 30 }, (_, index) => level(index + 1, 90, index % 5 === 4))
  for (let seed = 1; seed <= 100; seed++) {
    let drawn = seed * 7919
    // A seed gives the same sequence of draws each time, and failures name their seed. The
    // products stay below 2^53 and are therefore exact.
    const draw = <T>(list: readonly T[]) => {
      drawn = (drawn * 48271) % 2147483647
      return list[drawn % list.length] as T
    }
    const hall = openHall({ levels, loss: draw([0, 0.1, 0.3]) })
    const devices = ['a', 'b', 'c', 'd'].map((id) =>
      hall.open(id, {
        screen: draw([CLUB_SCREEN, DIRECTOR_PAGE]),
        skew: draw([-90_000, 0, 45_000]),
        hasQueue: draw([true, false]),
      }),
    )
    devices[0]?.dispatch({ type: 'start' })
    hall.pass(2)
    for (let turn = 0; turn < 25; turn++) {
      const device = draw(devices)
      const act = draw([
        () =>
          device.dispatch({
            type: draw(['toggle', 'nextLevel', 'prevLevel', 'reset', 'switchController']),
          }),
        () => device.dispatch({ type: 'stepStatus', step: draw(['pause', 'resume']) }),
        () => device.dispatch({ type: 'addTime', seconds: draw([-60, 60]) }),
        () => Object.assign(device, { isThere: false }),
        () => Object.assign(device, { isOnline: false }),
        () => device.comeBack(),
      ])
      // A device that is away carries out its act only if a further draw allows it, so even a
      // drawn `comeBack` may be skipped.
      if (device.isThere || draw([true, false])) act()
      hall.pass(draw([0, 1, 3, 7, 12]))
    }
    // Agreement is asked for only once the network loses nothing and everyone is back. If the
    // clock then has 2 s left, say, five more seconds bring it well into the next level.
    hall.loss = 0
    for (const device of devices) device.comeBack()
    hall.pass(25)
    // Not in the middle of a change of level.
    if (hall.stored().seconds < 3 || hall.stored().seconds > 88) hall.pass(5)

    expect(errorOf(hall, ...devices), `seed ${seed}`).toBeLessThanOrEqual(1)
    const isRunning = hall.row.level_started_at !== null
    expect(devices.map(isCounting), `seed ${seed}`).toEqual(devices.map(() => isRunning))
    // While the clock stands, the number of controllers is left open.
    if (isRunning) expect(hall.controllers(), `seed ${seed}`).toHaveLength(1)
  }
})
