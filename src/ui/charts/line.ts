type Point = readonly [x: number, y: number]

/** A path through points at equal distances. It is smooth, and between two of them never leaves their range. */
export function drawSmooth(points: readonly Point[]): string {
  const last = points.length - 1
  const rises = points.slice(1).map(([, y], index) => y - (points[index]?.[1] ?? y))
  const slopes = points.map((_, index) => {
    const before = rises[Math.max(0, index - 1)] ?? 0
    const after = rises[Math.min(last - 1, index)] ?? 0
    return before * after > 0 ? (2 * before * after) / (before + after) : 0
  })
  return points
    .map(([x, y], index) => {
      const from = points[index - 1]
      if (!from) return `M${x},${y}`
      const third = (x - from[0]) / 3
      const handles = [
        [from[0] + third, from[1] + (slopes[index - 1] ?? 0) / 3],
        [x - third, y - (slopes[index] ?? 0) / 3],
        [x, y],
      ]
      return `C${handles.map((handle) => handle.map((place) => +place.toFixed(2)).join()).join(' ')}`
    })
    .join('')
}

/** Round whole figures, two to five of them, between which a range lies. */
export function findTicks(lowest: number, highest: number): number[] {
  const wanted = (highest - lowest) / 3 || 1
  const power = 10 ** Math.floor(Math.log10(wanted))
  const step = Math.max(1, power * ([1, 2, 5].find((one) => one * power >= wanted) ?? 10))
  const first = Math.floor(lowest / step)
  const count = Math.max(1, Math.ceil(highest / step) - first)
  return Array.from({ length: count + 1 }, (_, index) => (first + index) * step)
}

/** Some of the places from 0 to `last`, as far apart from each other as possible; the first and the last are among them. */
export function spread(last: number, most: number): number[] {
  const steps = Math.min(last, most - 1)
  return Array.from({ length: steps + 1 }, (_, index) => (steps ? Math.round((index * last) / steps) : 0))
}
