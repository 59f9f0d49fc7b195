/** What was set on this device, over what holds without it. Unreadable entries count as none. */
export function loadDeviceSettings<T extends object>(key: string, defaults: T): T {
  try {
    return { ...defaults, ...JSON.parse(localStorage.getItem(key) ?? '{}') }
  } catch {
    return defaults
  }
}

/** Keeps the changes on this device and gives the settings as they are now. */
export function saveDeviceSettings<T extends object>(key: string, defaults: T, changes: Partial<T>): T {
  const settings = { ...loadDeviceSettings(key, defaults), ...changes }
  localStorage.setItem(key, JSON.stringify(settings))
  return settings
}
