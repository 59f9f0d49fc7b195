const WIDTH = 1920
const HEAD = 3.5
const FLOOR = 120

/** Far to near. Those at the back keep their arms down. */
const ROWS = [
  { seed: 3, count: 140, shoulders: 88, opacity: 0.5, isStill: true },
  { seed: 7, count: 110, shoulders: 96, opacity: 0.7, isStill: false },
  { seed: 11, count: 80, shoulders: 106, opacity: 0.85, isStill: false },
]

/** Pseudo-random: the stand looks the same each time. */
function noise(n: number) {
  const value = Math.sin(9301 * n + 49297) * 233280
  return value - Math.floor(value)
}

/** Each row of the stand as three paths, in a box of 1920 by 120. */
export const drawCrowd = () =>
  ROWS.map(({ seed, count, shoulders, opacity, isStill }) => {
    const paths = { bodies: '', arms: '', scarves: '' }
    const slot = WIDTH / count
    for (let index = 0; index < count; index++) {
      const place = noise(seed + 13 * index)
      const mood = noise(seed + 37 * index + 100)
      const x = slot * (index + 0.2 + 0.6 * place)
      const half = (slot * (0.3 + 0.25 * mood)) / 2
      const head = shoulders - 6 - 6 * place
      paths.bodies +=
        `M${x - half} ${FLOOR}V${shoulders}H${x + half}V${FLOOR}Z` +
        `M${x - HEAD} ${head}a${HEAD} ${HEAD} 0 1 0 ${2 * HEAD} 0a${HEAD} ${HEAD} 0 1 0 ${-2 * HEAD} 0Z`
      if (isStill || mood <= 0.35) continue
      const hands = shoulders - 12 - 2 * (index % 5)
      paths.arms += `M${x + half} ${shoulders}L${x + half + 2} ${hands}`
      if (mood > 0.75 || mood <= 0.5) paths.arms += `M${x - half} ${shoulders}L${x - half - 2} ${hands}`
      if (mood <= 0.5) paths.scarves += `M${x - half - 2} ${hands}H${x + half + 2}`
    }
    return { opacity, ...paths }
  })
