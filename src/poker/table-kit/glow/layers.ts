import type { CSSProperties } from 'react'

/** One static element of a glow. */
export type Layer = CSSProperties

/** So many units of the table. */
export const units = (count: number) => `calc(${count} * var(--u))`

/** A colour such as `#00d4ff` at an opacity from 0 to 1. */
export const tint = (colour: string, opacity: number) =>
  colour +
  Math.round(255 * opacity)
    .toString(16)
    .padStart(2, '0')

/** Where the outer rail stands in the table's box; `--side` is the table's own. */
const RAIL = { top: '6%', bottom: '6%', left: 'var(--side)', right: 'var(--side)' }

/** So many percent inside the rail, outside when negative. */
export const inside = (side: keyof typeof RAIL, percent: number) => `calc(${RAIL[side]} + ${percent}%)`

export const frame = (percent: number, radius: string): Layer => ({
  top: inside('top', percent),
  left: inside('left', percent),
  right: inside('right', percent),
  bottom: inside('bottom', percent),
  borderRadius: radius,
})

export const line = (width: number, colour: string, style = 'solid') => `${units(width)} ${style} ${colour}`

/** Lights around an element; one inside it begins with `inset`. */
export const shine = (...lights: [colour: string, size: number, inset?: 'inset'][]) =>
  lights.map(([colour, size, inset = '']) => `${inset} 0 0 ${units(size)} ${colour}`).join(', ')

/** From nothing through the colours to nothing. */
export const fading = (direction: string, ...colours: string[]) =>
  `linear-gradient(${direction}, transparent, ${colours.join(', ')}, transparent)`

/** A soft light in the middle, so many percent of the box wide and high. */
export const haze = (width: number, height: number, colour: string, blur: number, end = 70): Layer => ({
  inset: `${(100 - height) / 2}% ${(100 - width) / 2}%`,
  background: `radial-gradient(ellipse, ${colour}, transparent ${end}%)`,
  filter: `blur(${units(blur)})`,
})

/** A drawing of so many units as a picture, which is painted as fast as a colour. */
export const picture = (size: number, drawing: string) => {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${size} ${size}" fill="none">${drawing}</svg>`
  return `url("data:image/svg+xml,${encodeURIComponent(svg)}")`
}

const CORNERS: readonly [vertical: 'top' | 'bottom', horizontal: 'left' | 'right'][] = [
  ['top', 'left'],
  ['top', 'right'],
  ['bottom', 'right'],
  ['bottom', 'left'],
]

/** The same in each corner, clockwise from the upper left; the drawing may turn with the corner. */
export const corners = (percent: number, size: number, look: (turns: number) => Layer): Layer[] =>
  CORNERS.map(([vertical, horizontal], turns) => ({
    [vertical]: inside(vertical, percent),
    [horizontal]: inside(horizontal, percent),
    width: units(size),
    height: units(size),
    ...look(turns),
  }))
