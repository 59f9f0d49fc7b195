const VISITED = 'brennick_visited'

/** Whether this browser tab has seen the greeting. */
export const hasVisited = () => Boolean(sessionStorage.getItem(VISITED))

export const markVisited = () => sessionStorage.setItem(VISITED, '1')
