interface Scattering {
  /** rem */
  size: readonly [least: number, most: number]
  /** Seconds of one round of its motion. */
  cycle: readonly [least: number, most: number]
  /** It begins at most so many seconds late. */
  late: number
}

/** Things strewn over the screen, each moving at its own pace. */
export function scatter(count: number, { size, cycle, late }: Scattering, random: () => number) {
  const between = (least: number, most: number) => least + (most - least) * random()
  return Array.from({ length: count }, (_, key) => ({
    key,
    /** What else is left to chance. */
    chance: random(),
    size: `${between(...size)}rem`,
    place: { left: `${between(5, 95)}%`, top: `${between(5, 90)}%` },
    cycle: { animationDuration: `${between(...cycle)}s`, animationDelay: `${between(0, late)}s` },
  }))
}
