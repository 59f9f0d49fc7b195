import { backendNow } from '@/core/backend/backend-time.ts'
import { createTimerDeviceId, type Device, getTimerDeviceLabel, isPhone } from './device.ts'

const STORED_ID = 'td_device_id'

/** Stored only while the page reloads: a duplicated tab copies the storage, and must not get the same id. */
function getTimerDeviceId(): string {
  const id = sessionStorage.getItem(STORED_ID) ?? createTimerDeviceId(backendNow(), Math.random())
  sessionStorage.removeItem(STORED_ID)
  addEventListener('pagehide', () => sessionStorage.setItem(STORED_ID, id))
  return id
}

export const thisDevice: Device = {
  id: getTimerDeviceId(),
  label: getTimerDeviceLabel(navigator.userAgent),
  isPhone: isPhone(navigator.userAgent),
}
