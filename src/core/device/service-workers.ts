/** Undefined where the browser has none. In a frame that may keep nothing, even the question is refused. */
export function serviceWorkers(): ServiceWorkerContainer | undefined {
  try {
    return navigator.serviceWorker
  } catch {
    return undefined
  }
}
