/** A browser tab that may control a tournament's clock. */
export interface Device {
  id: string
  /** How the other devices name it. */
  label: string
  isPhone: boolean
}

const TABLET = /ipad|tablet/i
const PHONE = /android|iphone|ipod|mobile/i

/** Kept under `td_device_id` in the session storage, so that each tab is a device of its own. */
export const createTimerDeviceId = (now: number, random: number) =>
  `td_${now}_${random.toString(36).slice(2, 8)}`

export function getTimerDeviceLabel(userAgent: string): string {
  if (TABLET.test(userAgent)) return 'Планшет'
  return PHONE.test(userAgent) ? 'Мобильный' : 'Десктоп'
}

export const isPhone = (userAgent: string) => /ipad/i.test(userAgent) || PHONE.test(userAgent)
