const VISITED = 'brennick_visited'

/** Whether this browser tab has seen the greeting. A browser that keeps nothing sees it each time. */
export function hasVisited(): boolean {
  try {
    return Boolean(sessionStorage.getItem(VISITED))
  } catch {
    return false
  }
}

export function markVisited() {
  try {
    sessionStorage.setItem(VISITED, '1')
  } catch {
    // Then the next page shows it again.
  }
}
