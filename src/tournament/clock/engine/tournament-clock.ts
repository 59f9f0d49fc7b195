import { backendNow, isTimeInDoubt, settleTime } from '@/core/backend/backend-time.ts'
import { isOnline, onConnection } from '@/core/backend/connection.ts'
import { createPunctualTimer } from '@/core/device/punctual-timer.ts'
import { createLogger } from '@/core/logger.ts'
import { followChanges } from '@/core/reading/live-channel.ts'
import { getDeviceQueue, onQueueSent } from '@/core/writing/device-queue.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { offerStartBack } from '../../record/actions.ts'
import { type OwnWarning, warningMoments } from '../announcements.ts'
import type { ClockLevel, ClockRow } from '../clock.ts'
import { UNREAD_LEVELS } from '../levels.ts'
import type { ClockScreen, Notice } from '../screens.ts'
import { createWatchers } from '../use-clock.ts'
import {
  persistTimerRemaining,
  readClockForSure,
  readClockLevels,
  storeClockNowOrLater,
} from './clock-requests.ts'
import type { Announcement, ClockEffect, ClockSetup } from './clock-state.ts'
import { type ClockEvent, openClock, stepClock } from './engine.ts'
import { toRelease } from './messages.ts'
import { toMirror } from './mirror.ts'
import { openOutbox } from './outbox.ts'
import { nextStepAt } from './passing-time.ts'
import { thisDevice } from './this-device.ts'
import { openTimerChannel } from './timer-channel.ts'

const log = createLogger('Clock')

/** How often the stored clock is looked at while nobody tells of its changes. */
const READ_EVERY_MS = 2000

interface ClockOptions {
  tournamentId: string
  row: ClockRow
  levels: readonly ClockLevel[] | undefined
  screen: ClockScreen
  /** Warnings beside the usual ones. */
  ownWarnings(): readonly OwnWarning[] | undefined
  onAnnounce(announcement: Announcement): void
}

export type RunningClock = ReturnType<typeof runTournamentClock>

/** Keeps this device's clock of a tournament in step with the other devices and the record until it is closed. */
export function runTournamentClock(options: ClockOptions) {
  const { tournamentId, row, levels = UNREAD_LEVELS, screen, ownWarnings, onAnnounce } = options
  const setup: ClockSetup = {
    screen,
    device: thisDevice,
    get warningMoments() {
      return warningMoments(ownWarnings())
    },
  }
  const watchers = createWatchers()
  // Without a connection the row comes from this device too.
  const mirror = isOnline() ? null : localStorage.getItem(screen.mirrorPrefixes[0] + tournamentId)
  const isQueued = Boolean(getDeviceQueue()?.count())
  let state = openClock({ row, levels, mirror, isQueued }, backendNow(), setup)
  let isOpen = true

  function dispatch(event: ClockEvent) {
    if (!isOpen) return
    if (isTimeInDoubt()) {
      settleTime().then(() => dispatch(event))
      return
    }
    const step = stepClock(state, event, backendNow(), setup)
    state = step.state
    step.effects.forEach(carryOut)
    const wait = nextStepAt(state) - backendNow()
    if (Number.isFinite(wait)) timer.set(Math.max(1, wait))
    saveTimerMirror()
    watchers.tell()
  }

  const read = () => readClockForSure(tournamentId, () => isOpen)
  const readRow = async () => dispatch({ type: 'row', row: await read() })

  const outbox = openOutbox(
    (write, answered) =>
      storeClockNowOrLater(tournamentId, write).then(answered, (error) => {
        log.error('not written:', error)
        answered({ outcome: 'failed' })
      }),
    (write, answer) => dispatch({ type: 'answer', write, answer }),
  )

  function carryOut(effect: ClockEffect) {
    // Who can't read the record doesn't know whether others have stopped the clock, and leaves the hall to them.
    if (!isOnline() && (effect.type === 'broadcast' || effect.type === 'claim')) return
    switch (effect.type) {
      case 'write':
        return outbox.store(effect.write)
      case 'persistTimerRemaining':
        return persistTimerRemaining(tournamentId, effect.seconds)
      case 'readRow':
        return readRow()
      case 'readLevels':
        return readClockLevels(tournamentId).then((levels) => dispatch({ type: 'levels', levels }))
      case 'broadcast':
        return effect.isUrgent ? channel.broadcastImmediate(effect.state) : channel.broadcast(effect.state)
      case 'claim':
        return channel.claimControl(effect.message)
      case 'release':
        return channel.releaseControl(effect.message)
      case 'announce':
        return onAnnounce(effect.announcement)
      case 'notify':
        return say(effect.notice, tournamentId)
    }
  }

  function saveTimerMirror() {
    const mirror = JSON.stringify(toMirror(state.shown, backendNow()))
    try {
      for (const prefix of screen.mirrorPrefixes) localStorage.setItem(prefix + tournamentId, mirror)
    } catch {
      // A full store costs the copy, not the clock.
    }
  }

  /** Lets the others take over at once instead of after a silence. */
  function release() {
    if (state.control.isController) channel.releaseControl(toRelease(thisDevice, backendNow()))
  }

  function wake() {
    if (document.visibilityState === 'visible') dispatch({ type: 'woke' })
  }

  const timer = createPunctualTimer(() => dispatch({ type: 'tick' }))
  const channel = openTimerChannel(tournamentId, dispatch)
  let isReading = false
  /** Some networks let pages through, but nothing that is told live. */
  const reading = setInterval(async () => {
    if (state.isTold || isReading || !isOnline()) return
    isReading = true
    await readRow()
    isReading = false
  }, READ_EVERY_MS)
  const stopFollowing = followChanges(
    `td_tournament_sync_${tournamentId}`,
    [{ table: 'tournaments', event: 'UPDATE', filter: `id=eq.${tournamentId}` }],
    {
      changed: (change) => dispatch({ type: 'row', row: change.new as unknown as ClockRow }),
      joined() {
        dispatch({ type: 'told', isTold: true })
        readRow()
      },
      lost: () => dispatch({ type: 'told', isTold: false }),
    },
  )
  // What could not be read meanwhile is read now, or this device would go on with a clock that others have stopped.
  const stopLooking = onConnection((isOnline) => isOnline && dispatch({ type: 'connected' }))
  const stopWaiting = onQueueSent(async () => dispatch({ type: 'queueSent', row: await read() }))
  document.addEventListener('visibilitychange', wake)
  window.addEventListener('focus', wake)
  // The later signal often comes too late for a message to leave, but some browsers give only that one.
  window.addEventListener('beforeunload', release)
  window.addEventListener('pagehide', release, { capture: true })
  // Before what has no answer is left to the next page.
  window.addEventListener('pagehide', outbox.leave, { capture: true })
  dispatch({ type: 'tick' })

  return {
    tournamentId,
    screen,
    dispatch,
    onToggleTimer: () => dispatch({ type: 'toggle' }),
    onResetTimer: () => dispatch({ type: 'reset' }),
    onNextLevel: () => dispatch({ type: 'nextLevel' }),
    onPrevLevel: () => dispatch({ type: 'prevLevel' }),
    /** Seconds to add, or to take away. */
    onTimerAdjust: (seconds: number) => dispatch({ type: 'addTime', seconds }),
    onToggleMobileController: () => dispatch({ type: 'switchController' }),
    getState: () => state,
    watch: watchers.watch,
    close() {
      release()
      isOpen = false
      channel.close()
      stopFollowing()
      clearInterval(reading)
      stopLooking()
      stopWaiting()
      timer.stop()
      document.removeEventListener('visibilitychange', wake)
      window.removeEventListener('focus', wake)
      window.removeEventListener('beforeunload', release)
      window.removeEventListener('pagehide', release, { capture: true })
      window.removeEventListener('pagehide', outbox.leave, { capture: true })
    },
  }
}

export function forgetMirror(tournamentId: string, { mirrorPrefixes }: ClockScreen) {
  for (const prefix of mirrorPrefixes) localStorage.removeItem(prefix + tournamentId)
}

const say = ({ title, description, isError, isStart }: Notice, tournamentId: string) =>
  isError
    ? toast.error(title, description)
    : toast.success(title, description, isStart && isOnline() ? offerStartBack(tournamentId) : undefined)
