/** When npm is told to end, its shell ends without passing that on: then what it started ends by itself. */
export function endWithParent(end: () => void) {
  if (!process.env.npm_lifecycle_event) return
  const parent = process.ppid
  setInterval(() => process.ppid !== parent && end(), 500).unref()
}
