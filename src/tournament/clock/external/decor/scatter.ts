interface Scattering {
  /** rem */
  size: readonly [least: number, most: number]
  /** Seconds of one round of its motion. */
  cycle: readonly [least: number, most: number]
  /** It begins at most so many seconds late. */
  late: number
}

/** Random places, sizes and speeds for things that float over the screen. */
export function scatter(count: number, { size, cycle, late }: Scattering, random: () => number) {
  const between = (least: number, most: number) => least + (most - least) * random()
  return Array.from({ length: count }, (_, key) => ({
    key,
    /** 0 to 1, for whatever else is random. */
    chance: random(),
    size: `${between(...size)}rem`,
    place: { left: `${between(5, 95)}%`, top: `${between(5, 90)}%` },
    cycle: { animationDuration: `${between(...cycle)}s`, animationDelay: `${between(0, late)}s` },
  }))
}
