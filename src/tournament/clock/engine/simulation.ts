import { createKeptTime } from '@/core/backend/kept-time.ts'
import { type ClockLevel, type ClockRow, countsFrom, fullLength, secondsLeft } from '../clock.ts'
import { clockAt, isSameCourse } from '../clock-at.ts'
import { CLUB_SCREEN, type ClockScreen } from '../screens.ts'
import {
  type ClockAnswer,
  type ClockEffect,
  type ClockSetup,
  type ClockState,
  type ClockWrite,
  ZERO_MS,
} from './clock-state.ts'
import { type ClockEvent, openClock, stepClock } from './engine.ts'
import { toRelease } from './messages.ts'
import { openOutbox } from './outbox.ts'
import { nextStepAt } from './passing-time.ts'

interface NetworkOptions {
  levels: readonly ClockLevel[]
  row?: Partial<ClockRow>
  /** Share of the broadcast messages that get lost, 0 to 1. */
  loss?: number
  /** How long a message takes at most, in milliseconds. */
  delay?: number
  /** Of two equal evenings messages arrive in another order. */
  seed?: number
}

interface DeviceOptions {
  screen?: ClockScreen
  isPhone?: boolean
  /** How far the device's own clock is ahead, in milliseconds. */
  skew?: number
  mayWrite?: boolean
  /** Changes made without a connection wait in a queue, to be replayed as they were. */
  hasQueue?: boolean
  /** Its network lets only pages through: it is told nothing live, tells nothing, and reads the record now and then. */
  isDeaf?: boolean
  /** What its director says when he is asked about a clock that waited in the queue. */
  insists?: boolean
}

interface SimulatedDevice {
  id: string
  state: ClockState
  /** All that the clock has asked for so far. */
  effects: ClockEffect[]
  /** Open and awake. */
  isThere: boolean
  isOnline: boolean
  isDeaf: boolean
  dispatch(event: ClockEvent): void
  /** Somebody sets its own clock, now so many milliseconds ahead. */
  setClock(skew: number): void
  /** Shut, with all that counts time but its own clock. */
  sleep(): void
  /** The page is closed and says so. */
  close(): void
  /** Wakes up, or gets its connection again. */
  comeBack(): void
  shown(): { level: number | null; seconds: number }
  notices(): string[]
}

export const level = (number: number, duration: number, isBreak = false): ClockLevel => ({
  level: number,
  small_blind: number * 100,
  big_blind: number * 200,
  ante: 0,
  duration,
  is_break: isBreak,
})

const SCHEDULED: Omit<ClockRow, 'updated_at'> = {
  status: 'scheduled',
  current_level: null,
  current_small_blind: null,
  current_big_blind: null,
  timer_duration: 1200,
  timer_remaining: 1200,
  level_started_at: null,
  level_left: null,
}

/** What a device counts time with: one clock that anybody may set, and one that stands while the device sleeps. */
function createClocks(now: () => number, skew = 0) {
  let [sleepsSince, slept] = [Number.POSITIVE_INFINITY, 0]
  return {
    read: (ago = 0) => ({ steady: now() - slept - ago, device: now() + skew - ago }),
    set(next: number) {
      skew = next
    },
    sleep() {
      sleepsSince = now()
    },
    wake() {
      slept += Math.max(0, now() - sleepsSince)
      sleepsSince = Number.POSITIVE_INFINITY
    },
  }
}

/** For tests: a backend and devices on one fake clock, over a network that is slow and loses messages. */
export function openNetwork({ levels, row, loss = 0, delay = 200, seed = 7 }: NetworkOptions) {
  const tasks: { at: number; run: () => void }[] = []
  const devices: SimulatedDevice[] = []
  let now = Date.UTC(2030, 0, 1, 18)
  const random = () => {
    seed = (seed * 48271) % 2147483647
    return seed / 2147483647
  }
  function after(ms: number, run: () => void) {
    const at = now + ms
    const later = tasks.findIndex((task) => task.at > at)
    tasks.splice(later < 0 ? tasks.length : later, 0, { at, run })
  }
  const latency = () => 20 + random() * (delay - 20)
  const onTheWay = (run: () => void) => after(latency(), run)
  const lastArrivals = new Map<SimulatedDevice, number>()
  /** Late or lost, but never out of order. */
  function hear(device: SimulatedDevice, event: ClockEvent) {
    if (device.isDeaf) return
    const at = Math.max(lastArrivals.get(device) ?? 0, now + latency())
    lastArrivals.set(device, at)
    after(at - now, () => device.isThere && device.isOnline && device.dispatch(event))
  }
  const stamp = () => new Date(now).toISOString()

  const network = {
    loss,
    row: { ...SCHEDULED, updated_at: stamp(), ...row },
    now: () => now,

    /** Lets time pass; `watch` looks at it once a second. */
    pass(seconds: number, watch?: () => void) {
      for (let second = 0; second < seconds; second++) {
        const end = now + 1000
        for (let task = tasks[0]; task && task.at <= end; task = tasks[0]) {
          tasks.shift()
          now = task.at
          task.run()
        }
        now = end
        watch?.()
      }
    },

    /** Changes the stored row, of which every connected device hears. */
    update(fields: Partial<ClockRow>) {
      const changed = { ...network.row, ...fields, updated_at: stamp() }
      network.row = changed
      for (const device of devices) hear(device, { type: 'row', row: changed })
      return changed
    },

    /** Stores a clock unless another one was stored since the device last looked. */
    store({ fields, seen }: ClockWrite): ClockAnswer {
      if (!isSameCourse(network.row, seen, levels, now)) return { outcome: 'outdated', row: network.row }
      const left = fullLength(fields) - (now - (countsFrom(fields) ?? now)) / 1000
      const isAhead = left > Math.max(fullLength(fields), fields.timer_remaining ?? 0) + 5
      if (isAhead) return { outcome: 'refused' }
      return { outcome: 'done', row: network.update(fields) }
    },

    /** What the record says to somebody who reads it now. */
    stored() {
      const clock = clockAt(network.row, levels, now - ZERO_MS)
      return { level: clock.current_level, seconds: secondsLeft(clock, now) }
    },

    controllers: () =>
      devices.filter(({ isThere, state }) => isThere && state.control.isController).map(({ id }) => id),

    open(id: string, options: DeviceOptions = {}): SimulatedDevice {
      const { screen = CLUB_SCREEN, isPhone = false, mayWrite = true, hasQueue = false } = options
      const { insists = true, skew, isDeaf = false } = options
      const setup: ClockSetup = {
        screen,
        device: { id, label: id, isPhone },
        warningMoments: [300, 120, 60, 30, 10],
      }
      const clocks = createClocks(() => now, skew)
      const time = createKeptTime(clocks.read)
      time.hearAnswer(now - 20, clocks.read(60))
      const open = () => openClock({ row: network.row, levels }, time.now(), setup)
      /** As a page does it: what happens while the time is in doubt waits, and a clock that went by a wrong one opens anew. */
      function askTime(then: () => void) {
        const askedAt = clocks.read()
        const backendTime = now + 20
        const corrections = time.corrections()
        after(60, () => {
          if (device.isOnline) time.hearAnswer(backendTime, askedAt)
          else time.takeForSleep()
          if (time.corrections() !== corrections) device.state = open()
          then()
        })
      }
      let latestTimer = 0
      const queue: ClockWrite[] = []
      /** What was answered while the device slept has failed when it wakes. */
      const missed: (() => void)[] = []

      const device: SimulatedDevice = {
        id,
        state: open(),
        effects: [],
        isThere: true,
        isOnline: true,
        isDeaf,
        dispatch(event) {
          if (time.isInDoubt()) {
            askTime(() => device.isThere && device.dispatch(event))
            return
          }
          const { state, effects } = stepClock(device.state, event, time.now(), setup)
          device.state = state
          device.effects.push(...effects)
          effects.forEach(carryOut)
          const timer = ++latestTimer
          const wait = nextStepAt(state) - time.now()
          if (!Number.isFinite(wait)) return
          after(Math.max(1, wait), () => {
            if (timer === latestTimer && device.isThere) device.dispatch({ type: 'tick' })
          })
        },
        close() {
          tellOthers({ type: 'releaseHeard', payload: toRelease(setup.device, time.now()) })
          device.isThere = false
        },
        setClock: clocks.set,
        sleep() {
          device.isThere = false
          clocks.sleep()
        },
        comeBack() {
          clocks.wake()
          Object.assign(device, { isThere: true, isOnline: true })
          askTime(() => device.dispatch({ type: 'woke' }))
          for (const fail of missed.splice(0)) after(100, fail)
          after(500, () => device.dispatch({ type: 'connected' }))
          after(2000, () => {
            const isConnected = device.isThere && device.isOnline
            if (!isConnected || !queue.length) return
            queue.splice(0).forEach((write, index) => {
              if (insists) after(index * 50, () => network.store(write))
            })
            after(1000, () => device.dispatch({ type: 'queueSent', row: network.row }))
          })
        },
        shown: () => ({ level: device.state.shown.current_level, seconds: device.state.currentTime }),
        notices: () =>
          device.effects.flatMap((effect) => (effect.type === 'notify' ? effect.notice.title : [])),
      }

      const later = (event: ClockEvent) => onTheWay(() => device.isThere && device.dispatch(event))
      function store(sent: ClockWrite): ClockAnswer {
        if (device.isOnline) return mayWrite ? network.store(sent) : { outcome: 'refused' }
        if (!hasQueue) return { outcome: 'failed' }
        queue.push(sent)
        return { outcome: 'queued' }
      }

      const outbox = openOutbox(
        (sent, answered) =>
          onTheWay(() => {
            const answer = store(sent)
            onTheWay(() => {
              if (device.isThere) answered(answer)
              else missed.push(() => answered({ outcome: 'failed' }))
            })
          }),
        (write, answer) => device.dispatch({ type: 'answer', write, answer }),
      )

      function tellOthers(event: ClockEvent) {
        if (!device.isOnline || isDeaf) return
        for (const other of devices) if (other !== device && random() >= network.loss) hear(other, event)
      }

      function carryOut(effect: ClockEffect) {
        if (effect.type === 'write') outbox.store(effect.write)
        if (effect.type === 'persistTimerRemaining') {
          onTheWay(() => device.isOnline && mayWrite && network.update({ timer_remaining: effect.seconds }))
        }
        if (effect.type === 'readRow') {
          onTheWay(() => later({ type: 'row', row: device.isOnline ? network.row : null }))
        }
        if (effect.type === 'readLevels') later({ type: 'levels', levels: device.isOnline ? levels : null })
        if (effect.type === 'broadcast') tellOthers({ type: 'stateHeard', payload: effect.state })
        if (effect.type === 'claim') tellOthers({ type: 'claimHeard', payload: effect.message })
        if (effect.type === 'release') tellOthers({ type: 'releaseHeard', payload: effect.message })
      }

      const readNowAndThen = () => {
        later({ type: 'row', row: network.row })
        after(2000, readNowAndThen)
      }
      if (isDeaf) after(2000, readNowAndThen)
      devices.push(device)
      device.dispatch({ type: 'told', isTold: !isDeaf })
      device.dispatch({ type: 'connected' })
      return device
    },
  }
  return network
}
