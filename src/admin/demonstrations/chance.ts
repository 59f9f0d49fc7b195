/** A number from `least` up to `most`. */
export const between = (least: number, most: number) => least + Math.random() * (most - least)

export const wholeBetween = (least: number, most: number) => Math.floor(between(least, most + 1))
