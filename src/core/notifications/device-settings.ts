import { useSyncExternalStore } from 'react'

/** What was set on this device, over what holds without it. Unreadable entries count as none. */
export function loadDeviceSettings<T extends object>(key: string, defaults: T): T {
  try {
    return { ...defaults, ...JSON.parse(localStorage.getItem(key) ?? '{}') }
  } catch {
    return defaults
  }
}

const followers = new Set<() => void>()

/** Keeps the changes on this device and gives the settings as they are now. */
export function saveDeviceSettings<T extends object>(key: string, defaults: T, changes: Partial<T>): T {
  const settings = { ...loadDeviceSettings(key, defaults), ...changes }
  localStorage.setItem(key, JSON.stringify(settings))
  for (const tell of followers) tell()
  return settings
}

/** Another window of the browser has the same settings. */
function follow(tell: () => void) {
  followers.add(tell)
  window.addEventListener('storage', tell)
  return () => {
    followers.delete(tell)
    window.removeEventListener('storage', tell)
  }
}

/** What `load` gives, also after it has changed. */
export const useDeviceSettings = <T extends object>(load: () => T): T =>
  JSON.parse(useSyncExternalStore(follow, () => JSON.stringify(load())))
