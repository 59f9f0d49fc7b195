import { createTimerDeviceId, type Device, getTimerDeviceLabel, isPhone } from './device.ts'

const STORED_ID = 'td_device_id'

/** A duplicated tab begins with a copy of the other's storage, so the name is there only between two loads. */
function getTimerDeviceId(): string {
  const id = sessionStorage.getItem(STORED_ID) ?? createTimerDeviceId(Date.now(), Math.random())
  sessionStorage.removeItem(STORED_ID)
  addEventListener('pagehide', () => sessionStorage.setItem(STORED_ID, id))
  return id
}

export const thisDevice: Device = {
  id: getTimerDeviceId(),
  label: getTimerDeviceLabel(navigator.userAgent),
  isPhone: isPhone(navigator.userAgent),
}
