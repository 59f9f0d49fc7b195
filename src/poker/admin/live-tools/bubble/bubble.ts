const CLOSE = 3

/** How many players must be eliminated until all who are left have won a prize. */
export function distanceToMoney(playersRemaining: number, bubblePosition: number) {
  const toMoney = playersRemaining - bubblePosition
  return {
    toMoney,
    /** In per cent. */
    progress: Math.min(100, Math.max(0, 100 - (toMoney / bubblePosition) * 100)),
    isClose: toMoney >= 1 && toMoney <= CLOSE,
    tone: toMoney <= 0 ? 'live' : toMoney === 1 ? 'danger' : toMoney <= CLOSE ? 'warning' : undefined,
  }
}
