import type { Device } from './device.ts'
import type { TimerControlMessage } from './messages.ts'

/**
 * One device controls a tournament's clock, the others follow it. Whoever is tapped claims control, and the
 * latest claim holds. When the controller falls silent another takes over, with a claim that ranks just
 * above the silent one's: it gives way to anybody tapped since. All devices compare the same two claims, so
 * they agree on the winner whatever was lost or crossed on the way.
 */
export interface Control {
  isController: boolean
  /** The latest claim that this device knows of, its own included. */
  claim: TimerControlMessage | null
  /** Label of the device that holds control, as far as known. */
  controllerInfo: string | null
  /** When a follower takes over a running clock unless it hears from a controller before. */
  takesOverAt: number
  /** Of a device that is told nothing live: it controls the clock only until its tap is stored, then whoever did before. */
  isForTap?: boolean
}

/** The controlling device sends its clock every second; silent for this long, it counts as gone. */
export const CONTROLLER_SILENCE_MS = 5000
/** How long a device waits for a controller of whom it has not heard yet. */
export const UNHEARD_CONTROLLER_MS = 8000
const AFTER_RELEASE_MS = 200
/** Whoever is told nothing live sees by the record that the clock is kept: its controller refreshes it every 30 seconds. */
const UNREFRESHED_MS = 40_000
/** Phones come and go, and two devices that can't hear each other mustn't take over at once. */
const PHONE_WAITS_MS = 5000

export const keptUntil = ({ isPhone }: Device, refreshedAt: number) =>
  refreshedAt + UNREFRESHED_MS + (isPhone ? PHONE_WAITS_MS : 0)

export const followUntil = (takesOverAt: number): Control => ({
  isController: false,
  claim: null,
  controllerInfo: null,
  takesOverAt,
})

const hold = (control: Control, device: Device, claimedAt: number): Control => ({
  ...control,
  isController: true,
  isForTap: false,
  claim: { deviceId: device.id, deviceLabel: device.label, claimedAt },
  controllerInfo: device.label,
})

/** A person has tapped this device. */
export const claimControl = (control: Control, device: Device, now: number) =>
  hold(control, device, Math.max(now, (control.claim?.claimedAt ?? 0) + 1))

/** Nobody controls the clock, so this device does. A device that was away repeats its own claim. */
export function takeOver(control: Control, device: Device, now: number): Control {
  const { claim } = control
  if (!claim) return hold(control, device, now)
  return hold(control, device, claim.deviceId === device.id ? claim.claimedAt : claim.claimedAt + 1)
}

export const stepDown = (control: Control, takesOverAt: number): Control => ({
  ...control,
  isController: false,
  takesOverAt,
})

const outranks = (a: TimerControlMessage, b: TimerControlMessage) =>
  a.claimedAt === b.claimedAt ? a.deviceId > b.deviceId : a.claimedAt > b.claimedAt

/** The controlling device gives way to a later claim only, and stays the controller otherwise. */
export function hearClaim(control: Control, claim: TimerControlMessage, now: number): Control {
  const isLatest = !control.claim || outranks(claim, control.claim)
  if (control.isController && !isLatest) return control
  return {
    isController: false,
    claim: isLatest ? claim : control.claim,
    controllerInfo: claim.deviceLabel,
    takesOverAt: now + CONTROLLER_SILENCE_MS,
  }
}

/** Every page sends a release when it closes. After the controller's, another device takes over at once. */
export function hearRelease(control: Control, { deviceId }: TimerControlMessage, now: number): Control {
  if (control.isController || control.claim?.deviceId !== deviceId) return control
  return { ...control, controllerInfo: null, takesOverAt: now + AFTER_RELEASE_MS }
}

export const hearController = (control: Control, now: number): Control => ({
  ...control,
  takesOverAt: now + CONTROLLER_SILENCE_MS,
})
