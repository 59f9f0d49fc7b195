/*
 * Runs several devices against one simulated network and checks that they end up with the clock
 * that the record holds. A device gets its events through `dispatch`; `pass` lets seconds go by
 * and calls its callback meanwhile, so what others have learned is checked after a `pass`. Faults
 * are set by hand: `loss` for the network, `isOnline` for a connection, `isThere` for a page that
 * falls silent without closing, `setClock` for a device's own time. `errorOf` then measures the
 * devices against the record, and `controllers` tells who keeps the clock.
 */
import { expect, it } from 'vitest'
import type { ClockRow } from '../clock.ts'
import { CLUB_SCREEN, DIRECTOR_PAGE } from '../screens.ts'
import { type ClockEvent, openClock } from './engine.ts'
import { toMirror } from './mirror.ts'
import { level, openNetwork } from './simulation.ts'

type Network = ReturnType<typeof openNetwork>
type SimulatedDevice = ReturnType<Network['open']>

/**
 * Seven levels of 1200 seconds make 8400, so the two hours of the first test end before the
 * structure does.
 */
const LEVELS = [1, 2, 3, 4, 5, 6, 7].map((number) => level(number, 1200))

/**
 * A clock that stands has no start time. This tells nothing about who controls it.
 */
const isCounting = ({ state }: SimulatedDevice) => state.shown.level_started_at !== null

/** How far, in seconds, the devices are from what the record says. */
function errorOf(network: Network, ...devices: SimulatedDevice[]): number {
  // The record is read once, so that the devices are measured against the same moment.
  const stored = network.stored()
  const errors = devices.map((device) => {
    const { level, seconds } = device.shown()
    // Seconds of different levels can't be compared: a wrong level counts as infinitely far and
    // fails whatever limit a test sets.
    return level === stored.level ? Math.abs(seconds - stored.seconds) : Number.POSITIVE_INFINITY
  })
  // Needs at least one device, for the maximum of nothing is -Infinity and would pass as no error.
  return Math.max(...errors)
}

/** Three devices one minute into the first level, which the laptop controls. */
function openRunning() {
  // Only the laptop is tapped, which gives it control. The tests below reckon with the 1140
  // seconds that are left after this minute.
  const network = openNetwork({ levels: LEVELS })
  const [laptop, tablet, phone] = [network.open('laptop'), network.open('tablet'), network.open('phone')]
  laptop.dispatch({ type: 'start' })
  network.pass(60)
  return { network, laptop, tablet, phone }
}

it('keeps every screen right for two hours, over a lossy network and with device clocks a minute off', () => {
  // A fifth of the messages gets lost, and the clocks of laptop and phone are 121 seconds apart. A
  // device that took another's time of day for its own would be off at once.
  const network = openNetwork({ levels: LEVELS, loss: 0.2 })
  const devices = [
    network.open('laptop', { skew: 60_000 }),
    network.open('tablet', { screen: DIRECTOR_PAGE }),
    network.open('phone', { isPhone: true, skew: -61_000 }),
  ]
  devices[0]?.dispatch({ type: 'start' })
  network.pass(2)

  let secondsOff = 0
  let secondsContested = 0
  // With the two seconds before, 7192 have passed. Six levels end after 7200, so 8 seconds would
  // be left if they followed each other without a gap.
  network.pass(7190, () => {
    if (errorOf(network, ...devices) > 1) secondsOff++
    // Counts the seconds without a controller as well as those with two.
    if (network.controllers().length !== 1) secondsContested++
  })
  // A change of level may be seen a moment earlier here than there.
  expect(secondsOff).toBeLessThanOrEqual(5)
  expect(secondsContested).toBeLessThanOrEqual(3)
  // The moments at zero belong to the next level.
  expect(network.stored()).toEqual({ level: 6, seconds: 9 })

  const count = (device: SimulatedDevice, type: string) =>
    device.effects.filter((effect) => effect.type === type).length
  // Five warnings a level on each device; the controller also announces the new levels.
  const announced = devices.map((device) => count(device, 'announce'))
  // Three devices with five warnings in each of six levels make 90, and the starts of levels 2 to
  // 6, told by one device each, make 95. A warning given twice or a start announced by two devices
  // breaks the sum.
  expect(announced.reduce((sum, each) => sum + each)).toBe(3 * 6 * 5 + 5)
  // At 1170, 1140 … 30 seconds left of each level.
  expect(devices.reduce((sum, device) => sum + count(device, 'persistTimerRemaining'), 0)).toBe(6 * 39)
})

// The last column is the second at which the page takes over. A phone in the club waits longer
// than a desktop, so that the two don't reach for the clock together.
it.each([
  ['desktop in the club', CLUB_SCREEN, false, 2],
  ['phone in the club', CLUB_SCREEN, true, 9],
  ['director page', DIRECTOR_PAGE, true, 4],
])('a %s alone with a running clock soon controls it', (_, screen, isPhone, seconds) => {
  const { network, laptop, tablet, phone } = openRunning()
  // They vanish without a release, so the page can't know that nobody is left and has to wait.
  for (const device of [laptop, tablet, phone]) device.isThere = false
  const page = network.open('page', { screen, isPhone })
  // The time is right from the record alone, before anybody controls the clock.
  expect(errorOf(network, page)).toBeLessThanOrEqual(1)
  // One second short of the takeover nobody may control the clock yet; together with the check
  // after the next second this pins the moment from both sides.
  network.pass(seconds - 1)
  expect(network.controllers()).toEqual([])
  network.pass(1)
  expect(network.controllers()).toEqual(['page'])
})

it('hands the clock on when the controlling page falls silent or closes, and to no late joiner', () => {
  const { network, laptop, tablet, phone } = openRunning()
  expect(tablet.state.control.controllerInfo).toBe('laptop')
  laptop.isThere = false
  // Longer than the five seconds of silence after which a controller counts as gone.
  network.pass(8)
  expect(network.controllers()).toHaveLength(1)
  expect(errorOf(network, tablet, phone)).toBeLessThanOrEqual(1)

  // Which follower is first is left open here, so the heir is named by the outcome.
  const [heir, last] = network.controllers()[0] === 'tablet' ? [tablet, phone] : [phone, tablet]
  const late = network.open('late')
  expect(errorOf(network, late)).toBeLessThanOrEqual(1)
  // Longer than the eight seconds that a newcomer waits for a controller unheard of: it stays a
  // follower only because it hears the heir.
  network.pass(10)
  // Its release must change nothing, since the claim that the others hold is not its own.
  late.close()
  network.pass(2)
  expect(network.controllers()).toEqual([heir.id])
  heir.close()
  // One second is enough here: a release cuts the wait to 200 milliseconds, where silence would
  // take five seconds.
  network.pass(1)
  expect(network.controllers()).toEqual([last.id])
  // The new controller ends the level as the old one would have.
  network.pass(1200)
  // 1281 seconds have passed since the start, 81 more than the first level has.
  expect(network.stored().level).toBe(2)
})

it('a device that slept for an hour follows what happened meanwhile', () => {
  const { network, laptop, tablet } = openRunning()
  laptop.isThere = false
  // The laptop sleeps through the ends of three levels, at 1200, 2400 and 3600 seconds.
  network.pass(3600)
  tablet.dispatch({ type: 'addTime', seconds: 120 })
  network.pass(2)
  // Kept to see that the laptop, once back, writes none of the changes of level that it has
  // missed.
  const stored = network.row.level_started_at

  laptop.comeBack()
  network.pass(3)
  expect(errorOf(network, laptop, tablet)).toBeLessThanOrEqual(1)
  // The laptop still holds its old claim, which ranks below that of the tablet's tap.
  expect(network.controllers()).toEqual(['tablet'])
  expect(network.row.level_started_at).toBe(stored)
})

it.each([
  // Seconds until the only laptop dies and until somebody comes back; the level then, and what is said of it.
  ['two and a half levels and a break later', 60, 2400, 3, 'Уровень 3', []],
  ['in a level that has just begun', 1198, 3, 2, 'Перерыв', ['break start']],
  ['after the end of the structure', 60, 20_000, 7, 'Уровень 7', []],
])('a clock that nobody kept catches up: %s', (_, died, away, number, notice, told) => {
  // With level 2 as a break of 600 seconds, level 3 begins after 1800. In the first case 2460
  // seconds have passed, in the second 1201, a second into the break.
  const levels = LEVELS.map((row) => (row.level === 2 ? level(2, 600, true) : row))
  const network = openNetwork({ levels })
  const laptop = network.open('laptop')
  laptop.dispatch({ type: 'start' })
  network.pass(died)
  laptop.isThere = false
  network.pass(away)

  // Both open at the same moment, and only one of them may bring the record up to date.
  const [desktop, phone] = [network.open('desktop'), network.open('phone', { isPhone: true })]
  network.pass(3)
  // Read after the catching up and compared 20 seconds later: the laptop's return in between may
  // neither restart the level nor cost it time.
  const { seconds } = network.stored()
  network.pass(10, () => expect(errorOf(network, desktop, phone)).toBeLessThanOrEqual(1))
  laptop.comeBack()
  network.pass(10, () => expect(errorOf(network, laptop, desktop, phone)).toBeLessThanOrEqual(1))
  expect(network.stored()).toEqual({ level: number, seconds: seconds - 20 })
  expect(network.row.current_level).toBe(number)
  // However many levels have passed, one device says once what is played now.
  expect([laptop, desktop, phone].flatMap((device) => device.notices())).toEqual(['Турнир запущен!', notice])
  // The laptop is left out, as it has given announcements of its own before it died. An
  // announcement is due only for a level that has just begun, not for one that began long ago.
  const announced = [desktop, phone].flatMap(({ effects }) =>
    effects.flatMap((effect) => (effect.type === 'announce' ? effect.announcement.kind : [])),
  )
  expect(announced).toEqual(told)
})

it('no device moves the tournament, whatever becomes of its own clock', () => {
  const network = openNetwork({ levels: LEVELS })
  // The laptop is 20 minutes behind, the phone an hour ahead and the box three hours behind. The
  // clocks are then set while the tournament runs, also that of the controlling device.
  const laptop = network.open('laptop', { skew: -20 * 60_000 })
  const phone = network.open('phone', { skew: 3_600_000, isPhone: true })
  const box = network.open('box', { skew: -3 * 3_600_000 })
  laptop.dispatch({ type: 'start' })
  const keepsTime = (seconds: number, ...devices: SimulatedDevice[]) =>
    network.pass(seconds, () => expect(errorOf(network, ...devices)).toBeLessThanOrEqual(1))
  network.pass(2)
  const startedAt = Date.parse(network.row.level_started_at ?? '')
  keepsTime(100, laptop, phone, box)
  box.setClock(0)
  keepsTime(100, laptop, phone, box)
  laptop.setClock(0)
  keepsTime(100, laptop, phone, box)
  phone.setClock(-7 * 86_400_000)
  laptop.sleep()
  // More than the five seconds of silence, so that somebody has taken over from the sleeping
  // laptop.
  network.pass(6)
  keepsTime(10, phone, box)
  // The 6 and 10 seconds before are taken off, so the laptop sleeps for 1800 seconds and misses
  // the change to level 2.
  network.pass(1800 - 16)
  laptop.comeBack()
  network.pass(1)
  keepsTime(60, laptop, phone, box)
  expect(network.row.current_level).toBe(2)
  // Exact to the millisecond: the second level starts where the first one ends, whatever the time
  // of day on the device that stored it and however late it did so.
  expect(Date.parse(network.row.level_started_at ?? '') - startedAt).toBe(1_200_000)
})

it('two devices that both control the clock agree on one within seconds, for good', () => {
  const { network, laptop, tablet } = openRunning()
  // Nothing gets from one device to another any more. After 20 seconds of silence followers take
  // over while the laptop goes on controlling.
  network.loss = 1
  network.pass(20)
  expect(network.controllers().length).toBeGreaterThan(1)
  // The latest claim of all, so the tablet must win as soon as the devices hear each other again.
  tablet.dispatch({ type: 'nextLevel' })
  network.pass(5)

  network.loss = 0
  network.pass(3)
  // Checked during the whole ten minutes, since control that swings back and forth could look
  // right at the end.
  network.pass(600, () => expect(network.controllers()).toEqual(['tablet']))
  expect(errorOf(network, laptop, tablet)).toBeLessThanOrEqual(1)
  expect(network.stored().level).toBe(2)
})

it('taps of two directors at the same moment count once', () => {
  const { network, laptop, tablet } = openRunning()
  // The tablet hears of the laptop's tap just before its own, with no time passing in between. Its
  // director has therefore tapped on what he saw before, and wants the same change, not a second
  // one.
  const tapTogether = (type: 'toggle' | 'nextLevel') => {
    laptop.dispatch({ type })
    const told = laptop.effects.findLast((effect) => effect.type === 'broadcast')
    tablet.dispatch({ type: 'stateHeard', payload: told?.state })
    tablet.dispatch({ type })
    network.pass(2)
  }
  tapTogether('nextLevel')
  // Counted twice, the taps would have led to level 3.
  expect(network.stored().level).toBe(2)
  tapTogether('toggle')
  // A second toggle would have started the clock again.
  expect([laptop, tablet].map(isCounting)).toEqual([false, false])
  // A second later the same tap is an answer to what the clock shows.
  tablet.dispatch({ type: 'toggle' })
  network.pass(2)
  expect([laptop, tablet].map(isCounting)).toEqual([true, true])
})

const STANDS = { level_started_at: null }

// Each row holds the two taps and what the stored row must have of both. Unlike two equal taps,
// these differ, so neither may swallow the other.
it.each<[string, ClockEvent, ClockEvent, Partial<ClockRow>]>([
  ['stop, add a minute', { type: 'stop' }, { type: 'addTime', seconds: 60 }, STANDS],
  ['toggle, next level', { type: 'toggle' }, { type: 'nextLevel' }, { ...STANDS, current_level: 2 }],
  [
    'pause, next level',
    { type: 'pauseTournament' },
    { type: 'nextLevel' },
    { status: 'paused', current_level: 2 },
  ],
  ['next level, add a minute', { type: 'nextLevel' }, { type: 'addTime', seconds: 60 }, { current_level: 2 }],
])('on a slow line both taps of two directors at the same moment count: %s', (_, one, other, becomes) => {
  for (let seed = 1; seed <= 20; seed++) {
    const network = openNetwork({ levels: LEVELS, delay: 700, seed })
    const [laptop, phone] = [network.open('laptop'), network.open('phone')]
    network.pass(3)
    laptop.dispatch({ type: 'start' })
    network.pass(10)
    // Odd seeds give the laptop the first tap and even seeds the second, so that the controller
    // and the follower each make both.
    const [first, second] = seed % 2 ? [one, other] : [other, one]
    laptop.dispatch(first)
    phone.dispatch(second)
    network.pass(20)
    // The seed in the message lets a failing run be repeated alone.
    expect(network.row, `seed ${seed}`).toMatchObject(becomes)
    expect(errorOf(network, laptop, phone), `seed ${seed}`).toBeLessThanOrEqual(1)
  }
})

it('a tap counts that was made before the page heard of another one, whatever it hears until its answer', () => {
  const network = openNetwork({ levels: LEVELS })
  const [laptop, phone] = [network.open('laptop'), network.open('phone')]
  network.pass(2)
  laptop.dispatch({ type: 'start' })
  // No time has passed since the laptop's start, so the phone changes the level of a clock that
  // still stands on its screen.
  phone.dispatch({ type: 'nextLevel' })
  phone.dispatch({ type: 'connected' })
  network.pass(10)
  expect(network.stored().level).toBe(2)
  // The phone's change must not carry the standing clock along that it was made on: the level is 2
  // and the clock runs.
  expect([laptop, phone].map(isCounting)).toEqual([true, true])
  expect(errorOf(network, laptop, phone)).toBeLessThanOrEqual(1)
})

it('whoever is tapped takes the clock over, and the others follow', () => {
  const { network, laptop, tablet, phone } = openRunning()
  const rowBefore = network.row
  // The row read before this tap still says level 1.
  tablet.dispatch({ type: 'nextLevel' })
  // Heard late, and not to be taken for an answer to the tap.
  tablet.dispatch({ type: 'row', row: rowBefore })
  expect(tablet.shown().level).toBe(2)
  network.pass(1)
  expect(network.controllers()).toEqual(['tablet'])
  expect(laptop.shown().level).toBe(2)
  expect(tablet.notices()).toEqual(['Уровень 2'])
  phone.dispatch({ type: 'setLevel', level: 5 })
  // There is no level 50 among the seven, so this tap leaves the clock on level 5.
  phone.dispatch({ type: 'setLevel', level: 50 })
  network.pass(1)
  expect([network.stored().level, laptop.shown().level]).toEqual([5, 5])

  laptop.dispatch({ type: 'addTime', seconds: -60 })
  network.pass(1)
  // Of 1200 seconds one has passed, 60 are taken off and one more passes: 1138.
  expect(Math.abs(phone.shown().seconds - 1138)).toBeLessThanOrEqual(1)

  tablet.dispatch({ type: 'toggle' })
  network.pass(30)
  expect([laptop, tablet, phone].some(isCounting)).toBe(false)
  // Taken while the clock stands; half a minute after the restart exactly that much less must be
  // left, whoever stopped and whoever started it.
  const left = network.stored().seconds
  phone.dispatch({ type: 'toggle' })
  network.pass(30)
  expect(Math.abs(left - 30 - network.stored().seconds)).toBeLessThanOrEqual(1)
  expect(errorOf(network, laptop, tablet, phone)).toBeLessThanOrEqual(1)
})

it('stands while the tournament is paused, whoever paused it', () => {
  const { network, laptop, tablet, phone } = openRunning()
  // Only the status changes here, and from outside the clock: the devices have to notice it and
  // stop the clock in the row themselves.
  network.update({ status: 'paused' })
  network.pass(2)
  expect(network.row.level_started_at).toBeNull()
  const left = network.stored().seconds
  network.pass(600)
  expect([laptop, tablet, phone].some(isCounting)).toBe(false)
  expect(network.stored().seconds).toBe(left)

  // Starting the clock ends the pause.
  tablet.dispatch({ type: 'toggle' })
  network.pass(10)
  expect(network.row.status).toBe('running')
  expect([laptop, tablet, phone].every(isCounting)).toBe(true)
})

it('stops when the tournament is called off', () => {
  const { network } = openRunning()
  network.update({ status: 'cancelled' })
  network.pass(2)
  // Stopping the clock must leave the status alone, or the tournament would no longer count as
  // called off.
  expect(network.row).toMatchObject({ status: 'cancelled', level_started_at: null })
})

it.each([
  ['reaches the others from the offline queue', { hasQueue: true }, true],
  ['gives way when its director takes it back', { hasQueue: true, insists: false }, false],
  ['gives way after a while when nothing could keep it', {}, false],
])('what was tapped without a connection %s', (_, options, counts) => {
  const { network, laptop } = openRunning()
  // `insists` is the director's answer about changes that waited in the queue; a device without a
  // queue has only its own memory for them.
  const tablet = network.open('cut off', options)
  // This first change gets through, so the hall is on level 2 when the connection breaks.
  tablet.dispatch({ type: 'nextLevel' })
  network.pass(5)
  tablet.isOnline = false
  tablet.dispatch({ type: 'nextLevel' })
  tablet.dispatch({ type: 'stop' })
  tablet.dispatch({ type: 'addTime', seconds: 60 })
  network.pass(1)
  expect(tablet.notices()).toContain('Нет связи: в зале этого не видно')
  // Time enough for the hall to miss its controller, and for the change to be too old to be stored
  // without further ado.
  network.pass(30)
  // Another device has taken the clock over, knowing nothing of it.
  expect(network.controllers()).toHaveLength(2)
  expect(laptop.shown().level).toBe(2)
  // Level 3 with its 1200 seconds, stopped at once and given 60 more. The clock stands, so the
  // number is exact.
  expect(tablet.shown()).toEqual({ level: 3, seconds: 1260 })

  tablet.comeBack()
  // Coming back alone moves nobody: until it is settled what counts, the device keeps its own
  // clock to itself.
  network.pass(2, () => expect(laptop.shown().level).toBe(2))
  network.pass(10)
  if (counts) expect(network.stored()).toEqual({ level: 3, seconds: 1260 })
  else expect(network.stored().level).toBe(2)
  expect(errorOf(network, laptop, tablet)).toBeLessThanOrEqual(1)
})

it('a level that ends without a connection alarms nobody', () => {
  const network = openNetwork({ levels: LEVELS })
  const [laptop, tablet] = [network.open('laptop', { hasQueue: true }), network.open('tablet')]
  laptop.dispatch({ type: 'start' })
  // Ten seconds before the end of the level, so that it ends within the 30 seconds without a
  // connection.
  network.pass(1190)
  laptop.isOnline = false
  network.pass(30)
  laptop.comeBack()
  network.pass(10)
  // No word of the lost connection, as the clock has only moved on by itself and no tap is at
  // stake.
  expect(laptop.notices()).toEqual(['Турнир запущен!', 'Уровень 2'])
  expect(errorOf(network, laptop, tablet)).toBeLessThanOrEqual(1)
  // What a person does after it is another matter.
  laptop.isOnline = false
  network.pass(1200)
  laptop.dispatch({ type: 'addTime', seconds: 60 })
  network.pass(1)
  expect(laptop.notices().at(-1)).toBe('Нет связи: в зале этого не видно')
})

it('a pause without a connection throws nobody back who has played on', () => {
  const { network, laptop, tablet, phone } = openRunning()
  tablet.isOnline = false
  tablet.dispatch({ type: 'toggle' })
  // Two further levels end in the hall while the tablet still stands at the 1140 seconds of its
  // pause.
  network.pass(2400)
  expect(tablet.shown()).toEqual({ level: 1, seconds: 1140 })

  tablet.comeBack()
  // Watched all the while: the old pause must not reach the hall even for a moment.
  network.pass(20, () => expect(errorOf(network, laptop, phone)).toBeLessThanOrEqual(1))
  expect(network.stored().level).toBe(3)
  expect(errorOf(network, tablet)).toBeLessThanOrEqual(1)
  expect(tablet.notices().at(-1)).toBe('Часы взяты с другого устройства')
})

it('a short gap in the connection goes by without a question', () => {
  const { network, laptop, tablet } = openRunning()
  tablet.isOnline = false
  tablet.dispatch({ type: 'toggle' })
  // Short enough for the tap still to count, unlike the 40 minutes of the test before.
  network.pass(6)
  tablet.comeBack()
  network.pass(8)
  expect([laptop, tablet].some(isCounting)).toBe(false)
  // Equal to the second, for both clocks stand.
  expect(network.stored()).toEqual(tablet.shown())
})

it('a level changed by mistake and taken back has the time that was left, on any device', () => {
  const { network, laptop, phone } = openRunning()
  const left = laptop.shown().seconds
  laptop.dispatch({ type: 'nextLevel' })
  // Two levels on, so that the way back needs the time left of more than one level.
  laptop.dispatch({ type: 'nextLevel' })
  network.pass(10)
  expect(network.stored().level).toBe(3)
  // The list only serves to tap twice. The phone has left no level itself and must know the times
  // from what it was told.
  for (const _ of LEVELS.slice(0, 2)) {
    phone.dispatch({ type: 'prevLevel' })
    network.pass(1)
  }
  expect(Math.abs(network.stored().seconds - left)).toBeLessThanOrEqual(2)
  // Somebody who goes back a level on purpose plays it anew.
  network.pass(1)
  laptop.dispatch({ type: 'nextLevel' })
  // After three minutes the time left in level 1 is no longer given back: going there again starts
  // it with its full 1200 seconds.
  network.pass(180)
  laptop.dispatch({ type: 'prevLevel' })
  network.pass(1)
  expect(network.stored().seconds).toBeGreaterThan(1195)
})

it.each<[string, (devices: ReturnType<typeof openRunning>) => SimulatedDevice]>([
  ['on the device that kept it', ({ laptop }) => laptop],
  ['on one that followed', ({ phone }) => phone],
  [
    'with the clock stopped since',
    ({ network, tablet }) => {
      tablet.dispatch({ type: 'stop' })
      network.pass(2)
      return tablet
    },
  ],
  [
    'after a break called in it',
    ({ network, tablet, laptop }) => {
      // Back to the first level with 20 seconds left and a break of 10 in it: both are over after
      // 30 seconds, while the tablet sleeps, and level 2 begins by itself a second time.
      laptop.dispatch({ type: 'prevLevel' })
      laptop.dispatch({ type: 'setTime', seconds: 20 })
      laptop.dispatch({ type: 'break', seconds: 10 })
      network.pass(1)
      tablet.sleep()
      network.pass(33)
      tablet.comeBack()
      network.pass(2)
      return tablet
    },
  ],
])('whoever goes back from a level that began by itself plays the one before it anew: %s', (_, prepare) => {
  const devices = openRunning()
  const { network } = devices
  // 1205 seconds since the start: level 2 began by itself five seconds ago.
  network.pass(1145)
  expect(network.stored().level).toBe(2)
  const device = prepare(devices)
  expect(network.stored().level).toBe(2)
  device.dispatch({ type: 'prevLevel' })
  network.pass(2)
  expect(network.stored().level).toBe(1)
  // Not the zero at which level 1 ended, which would send everybody straight on to level 2 again.
  expect(network.stored().seconds).toBeGreaterThan(1195)
  expect(errorOf(network, device)).toBeLessThanOrEqual(1)
})

it('what failed to reach the record gives way to what others stored since', () => {
  const { network, laptop, tablet, phone } = openRunning()
  tablet.isOnline = false
  // Made on level 1, before the laptop moves on, so the row that it is based on is outdated once
  // the tablet is back.
  tablet.dispatch({ type: 'addTime', seconds: 300 })
  network.pass(10)
  laptop.dispatch({ type: 'nextLevel' })
  network.pass(2)
  // With nobody left to tell it anything, the tablet can learn of level 2 from the record only.
  for (const device of [laptop, phone]) device.isThere = false
  tablet.comeBack()
  network.pass(10)
  expect(network.stored().level).toBe(2)
  expect(errorOf(network, tablet)).toBeLessThanOrEqual(1)
})

it('a follower that missed a message learns from the record what has happened', () => {
  const { network, laptop, tablet, phone } = openRunning()
  phone.isThere = false
  const unheard = (type: 'stop' | 'reset') => {
    // Cut off just while the laptop is tapped, so that the message about it is missed and not
    // repeated by a later tap.
    tablet.isOnline = false
    laptop.dispatch({ type })
    network.pass(1)
    tablet.comeBack()
    network.pass(10)
    expect(isCounting(tablet)).toBe(false)
    expect(tablet.shown()).toEqual(network.stored())
  }
  unheard('stop')
  unheard('reset')
  // To catch up from the record is not to take over.
  expect(network.controllers()).toEqual(['laptop'])
})

it.each(['scheduled', 'completed'] as const)(
  'a clock that is told to stop leaves a %s tournament as it is',
  (status) => {
    const network = openNetwork({ levels: LEVELS, row: { status } })
    // A plain stop carries no status; only pausing the tournament does.
    network.open('laptop').dispatch({ type: 'stop' })
    network.pass(5)
    expect(network.row.status).toBe(status)
  },
)

it('a device that is told nothing live follows by reading, and its taps change only what they say', () => {
  const network = openNetwork({ levels: [level(1, 1200), level(2, 1200), level(3, 1200)] })
  const [hall, deaf] = [network.open('hall'), network.open('deaf', { isDeaf: true })]
  // By how many seconds the device that hears nothing is ahead of the hall.
  const off = () => deaf.shown().seconds - hall.shown().seconds
  hall.dispatch({ type: 'toggle' })
  network.pass(30)
  hall.dispatch({ type: 'nextLevel' })
  hall.dispatch({ type: 'addTime', seconds: -600 })
  // It has no message to go by, so these seconds have to be enough for it to read the row.
  network.pass(4)
  expect(deaf.shown().level).toBe(2)
  expect(Math.abs(off())).toBeLessThanOrEqual(1)

  // Neither has heard of the other's tap when he makes his own.
  hall.dispatch({ type: 'addTime', seconds: -300 })
  network.pass(1)
  const { seconds } = hall.shown()
  // Made on a clock that lacks the 300 seconds just taken off. Both changes must hold: the time of
  // the one and the stop of the other.
  deaf.dispatch({ type: 'stop' })
  network.pass(4)
  for (const device of [hall, deaf]) {
    expect(Math.abs(device.shown().seconds - seconds)).toBeLessThanOrEqual(1)
    expect(device.state.shown.level_started_at).toBeNull()
  }
  hall.dispatch({ type: 'start' })
  network.pass(1)
  // Two taps in a row, before the first has its answer, must add up to 120 seconds and must not
  // stop the clock that was started meanwhile.
  deaf.dispatch({ type: 'addTime', seconds: 60 })
  deaf.dispatch({ type: 'addTime', seconds: 60 })
  network.pass(4)
  expect(hall.state.shown.level_started_at).not.toBeNull()
  // One second before the taps and four after them are the 5 taken off.
  expect(Math.abs(hall.shown().seconds - (seconds + 120 - 5))).toBeLessThanOrEqual(2)
  expect(Math.abs(off())).toBeLessThanOrEqual(1)
})

it('of devices that are told nothing live one alone keeps the clock, too', () => {
  // Short levels, so that the stretches of 400 seconds run across changes of level.
  const network = openNetwork({ levels: [level(1, 300), level(2, 300), level(3, 300), level(4, 300)] })
  const hall = network.open('hall')
  const desk = network.open('desk', { isDeaf: true })
  const phone = network.open('phone', { isDeaf: true, isPhone: true })
  const expectOne = (id: string) => expect(network.controllers()).toEqual([id])
  hall.dispatch({ type: 'toggle' })
  network.pass(5)
  network.pass(400, () => expectOne('hall'))
  phone.dispatch({ type: 'addTime', seconds: 60 })
  // A tap gives such a device control only until its change is stored; then the hall has it back.
  network.pass(4)
  network.pass(400, () => expectOne('hall'))

  hall.close()
  // The release goes unheard too. By the record the clock counts as kept for 40 seconds after its
  // last refresh, for a phone 45, so the desk comes first.
  network.pass(60)
  expectOne('desk')
  phone.dispatch({ type: 'addTime', seconds: -60 })
  network.pass(4)
  network.pass(200, () => expectOne('desk'))
  desk.dispatch({ type: 'addTime', seconds: 30 })
  network.pass(200, () => expectOne('desk'))
})

it('a break in the middle of a level leaves it its time, on every device and after a reload', () => {
  const network = openNetwork({ levels: [level(1, 1200), level(2, 1200)] })
  const [desk, phone] = [network.open('desk'), network.open('phone', { isPhone: true })]
  const expectAll = (number: number, seconds: number) => {
    // A page opened afresh knows the break from the record alone, as after a reload. The time in
    // its name keeps the devices apart.
    const late = network.open(`late ${network.now()}`)
    for (const device of [desk, phone, late]) {
      expect(device.shown().level).toBe(number)
      expect(Math.abs(device.shown().seconds - seconds)).toBeLessThanOrEqual(1)
    }
    late.close()
  }
  desk.dispatch({ type: 'toggle' })
  network.pass(700)
  // The level has 500 seconds left, which must still be there after the break.
  desk.dispatch({ type: 'break', seconds: 600 })
  network.pass(10)
  expectAll(1, 590)
  // He makes it longer, and then it ends by itself.
  phone.dispatch({ type: 'break', seconds: 60 })
  // The 60 seconds count from the second tap, in place of the 590 left. After 70 the break is over
  // and the level has run for 10: 500 - 10 = 490.
  network.pass(70)
  expectAll(1, 490)
  expect(network.controllers()).toHaveLength(1)

  desk.dispatch({ type: 'break', seconds: 600 })
  network.pass(100)
  // Within a called break this ends the break alone: level 1 goes on from 490 and has 480 left ten
  // seconds later. Only the next tap leads to level 2.
  phone.dispatch({ type: 'nextLevel' })
  network.pass(10)
  expectAll(1, 480)
  phone.dispatch({ type: 'nextLevel' })
  network.pass(5)
  expectAll(2, 1195)
})

it('a change that the backend refuses is taken back on all devices, with a word why', () => {
  const { network, laptop } = openRunning()
  // The guest may tap like anybody, and its screen changes at once; the refusal comes with the
  // answer to the write.
  const guest = network.open('guest', { mayWrite: false })
  network.pass(5)
  guest.dispatch({ type: 'stop' })
  network.pass(5)
  expect(guest.notices()).toEqual(['Ошибка'])
  expect(network.row.status).toBe('running')
  expect(errorOf(network, laptop, guest)).toBeLessThanOrEqual(1)
  expect([laptop, guest].every(isCounting)).toBe(true)
  // Its tap was a claim to control as well, which must not outlast the refused change.
  expect(network.controllers()).not.toContain('guest')
})

it.each([
  ['the club screen repeats', CLUB_SCREEN, true],
  ['the director page stops', DIRECTOR_PAGE, false],
])('after a break like after any level the clock goes on; %s the last one', (_, screen, repeats) => {
  const network = openNetwork({ levels: [level(1, 60, true), level(2, 60)] })
  const page = network.open('page', { screen })
  expect(page.shown().seconds).toBe(60)
  page.dispatch({ type: 'start' })
  // Ten seconds into level 2: the break has ended by itself and the level's blinds are in the row.
  network.pass(70)
  expect(network.row).toMatchObject({ status: 'running', current_level: 2, current_small_blind: 200 })
  network.pass(60)
  // The last notice is asked for with 3, the number after the last level.
  expect(page.notices()).toEqual(['Турнир запущен!', 'Уровень 2', screen.lastLevelNotice(3).title])
  expect(isCounting(page)).toBe(repeats)
  expect(errorOf(network, page)).toBeLessThanOrEqual(1)
})

it('takes nothing from a message that makes no sense', () => {
  const { network, tablet } = openRunning()
  // Not valid by itself, since `remainingAtStart` is missing. The payloads below add it and then
  // break one thing each, such as a negative time or a level that is no whole number.
  const standing = { remaining: 5, running: false, level: 1, smallBlind: 1, bigBlind: 2, startedAt: 0 }
  const before = tablet.state
  for (const payload of [
    undefined,
    'stop',
    standing,
    { ...standing, remainingAtStart: 0, remaining: -5 },
    { ...standing, remainingAtStart: 0, level: 1.5 },
    { ...standing, remainingAtStart: 0, running: true },
    { ...standing, remainingAtStart: 600, running: true, startedAt: network.now() + 1e12 },
  ]) {
    tablet.dispatch({ type: 'stateHeard', payload })
    tablet.dispatch({ type: 'claimHeard', payload })
  }
  // Well formed, but from a far future: taken over, it would outrank the claims of the present.
  tablet.dispatch({ type: 'claimHeard', payload: { deviceId: 'x', deviceLabel: 'x', claimedAt: 1e15 } })
  // The very same objects, not just equal ones: the state was not touched.
  expect(tablet.state.shown).toBe(before.shown)
  expect(tablet.state.control).toBe(before.control)
})

it('gives the current level its edited length and blinds', () => {
  const { network, laptop, tablet, phone } = openRunning()
  const levels = LEVELS.map((row) => (row.level === 1 ? { ...row, duration: 600, big_blind: 250 } : row))
  for (const device of [laptop, tablet, phone]) device.dispatch({ type: 'levels', levels })
  network.pass(1)
  expect(network.row).toMatchObject({ timer_duration: 600, current_big_blind: 250 })
  // The level begins anew with its new length. The 61 seconds already played are not taken off,
  // which would leave 539.
  expect(network.stored().seconds).toBe(600)
  expect(errorOf(network, laptop, tablet, phone)).toBeLessThanOrEqual(1)
})

it('stays on its level when an earlier one is gone, though the new list arrives before its new number', () => {
  const { network, laptop } = openRunning()
  laptop.dispatch({ type: 'setLevel', level: 3 })
  network.pass(30)
  // The row has the new number, but the laptop hasn't heard of it when the shorter list arrives,
  // in which 3 stands for another level.
  const { level_started_at } = network.update({ current_level: 2 })
  const levels = LEVELS.filter((row) => row.level !== 2).map((row, index) => ({ ...row, level: index + 1 }))
  laptop.dispatch({ type: 'levels', levels })
  network.pass(5)
  // The same start time shows that the level went on and was not begun again under its new number.
  expect(network.row).toMatchObject({ current_level: 2, level_started_at })
  expect(laptop.shown().level).toBe(2)
})

it('whatever directors, sleep and the network do, all devices end up with one clock', () => {
  const levels = Array.from({ length: 30 }, (_, index) => level(index + 1, 90, index % 5 === 4))
  for (let seed = 1; seed <= 100; seed++) {
    // A generator of its own, so that a seed gives the same run each time. The start is never 0,
    // which would yield 0 for ever, and the products stay within exact integers. One more draw
    // anywhere changes what follows it in the run.
    let drawn = seed * 7919
    const draw = <T>(list: readonly T[]) => {
      drawn = (drawn * 48271) % 2147483647
      return list[drawn % list.length] as T
    }
    const network = openNetwork({ levels, loss: draw([0, 0.1, 0.3]) })
    const devices = ['a', 'b', 'c', 'd'].map((id) =>
      network.open(id, {
        screen: draw([CLUB_SCREEN, DIRECTOR_PAGE]),
        skew: draw([-90_000, 0, 45_000]),
        hasQueue: draw([true, false]),
        insists: draw([true, false]),
      }),
    )
    devices[0]?.dispatch({ type: 'start' })
    network.pass(2)
    for (let turn = 0; turn < 25; turn++) {
      const device = draw(devices)
      // Draws a function and not its outcome: what is drawn inside is drawn only when it is
      // called.
      const act = draw([
        () =>
          device.dispatch({
            type: draw(['toggle', 'nextLevel', 'prevLevel', 'reset', 'switchController']),
          }),
        () => device.dispatch({ type: draw(['stop', 'start']) }),
        () => device.dispatch({ type: 'addTime', seconds: draw([-60, 60]) }),
        () => device.sleep(),
        () => Object.assign(device, { isOnline: false }),
        () => device.setClock(draw([-90_000, 0, 3_600_000])),
        () => device.comeBack(),
      ])
      // A device that is away acts only every other time or so, which leaves it away for longer
      // stretches.
      if (device.isThere || draw([true, false])) act()
      // From no time at all, for taps that cross, to 12 seconds, longer than a silent controller
      // is waited for.
      network.pass(draw([0, 1, 3, 7, 12]))
    }
    network.loss = 0
    for (const device of devices) device.comeBack()
    // Faults are over and everybody is back; whatever is still open has this long to be settled.
    network.pass(25)
    // Not in the middle of a change of level.
    if (network.stored().seconds < 3 || network.stored().seconds > 88) network.pass(5)

    expect(errorOf(network, ...devices), `seed ${seed}`).toBeLessThanOrEqual(1)
    const isRunning = network.row.level_started_at !== null
    expect(devices.map(isCounting), `seed ${seed}`).toEqual(devices.map(() => isRunning))
    // While the clock stands nobody has to control it, so this is asked of a running one only.
    if (isRunning) expect(network.controllers(), `seed ${seed}`).toHaveLength(1)
  }
})

it('opened without a connection, the clock goes on from the copy on the device', () => {
  const { network, laptop } = openRunning()
  // The row without the 300 seconds, which is what the page finds when it opens again.
  const before = network.row
  laptop.dispatch({ type: 'addTime', seconds: 300 })
  const { shown } = laptop.state
  const setup = {
    screen: CLUB_SCREEN,
    device: { id: 'laptop', label: '', isPhone: false },
    warningMoments: [],
  }
  // Opens ten seconds later with the old row, so that only the copy can know of the added time.
  const open = (mirror: object) =>
    openClock({ row: before, levels: LEVELS, mirror: JSON.stringify(mirror) }, network.now() + 10_000, setup)
  const mirror = toMirror(shown, network.now())
  // An object without any fields is no copy: this is the time by the row alone, against which the
  // others are compared.
  const stored = open({}).currentTime
  expect(Math.abs(open(mirror).currentTime - stored - 300)).toBeLessThanOrEqual(1)
  // Neither the copy of another level nor one that makes no sense counts.
  expect(open({ ...mirror, currentLevel: 2 }).currentTime).toBe(stored)
  expect(open({ ...mirror, remainingAtStart: 'x' }).currentTime).toBe(stored)
})
