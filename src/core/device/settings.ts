import { useSyncExternalStore } from 'react'

/** What was last read or set, with the stored text beside it: while that stays, so does the object. */
const known = new Map<string, { text: string | null; settings: object }>()

/** Null, too, where the browser lets nobody read. */
function readText(key: string) {
  try {
    return localStorage.getItem(key)
  } catch {
    return null
  }
}

/** What was set on this device, over what holds without it. Unreadable entries count as none. */
export function loadDeviceSettings<T extends object>(
  key: string,
  defaults: T,
  onUnreadable?: (error: unknown) => void,
): T {
  const text = readText(key)
  const last = known.get(key)
  if (last?.text === text) return last.settings as T
  let settings = defaults
  try {
    settings = { ...defaults, ...JSON.parse(text ?? '{}') }
  } catch (error) {
    onUnreadable?.(error)
  }
  known.set(key, { text, settings })
  return settings
}

const followers = new Set<() => void>()

/** Gives the settings as they are now. Where storage refuses, this fails, and they hold until the page is left. */
export function saveDeviceSettings<T extends object>(key: string, defaults: T, changes: Partial<T>): T {
  const settings = { ...loadDeviceSettings(key, defaults), ...changes }
  try {
    localStorage.setItem(key, JSON.stringify(settings))
  } finally {
    known.set(key, { text: readText(key), settings })
    for (const tell of followers) tell()
  }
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
export const useDeviceSettings = <T extends object>(load: () => T): T => useSyncExternalStore(follow, load)
