/*
 * Describes a neon glow in two colours as a fixed list of layers, which `TableGlow` loads when
 * this style is chosen. Helpers build the brackets, side pieces, lines and grid, and the default
 * export sets them in order of painting. Strengths are constants, so everything is computed once
 * on load.
 */
import {
  corners,
  fading,
  frame,
  haze,
  inside,
  type Layer,
  line,
  picture,
  shine,
  tint,
  units,
} from './layers.ts'

/**
 * Both colours need the six-digit form, since `tint` adds the opacity as two more digits: the
 * primary one at 0.56 becomes `#00d4ff8f`.
 */
const PRIMARY = '#00d4ff'
const SECONDARY = '#ff00ff'

const SEGMENTS = 5
/**
 * Five pieces and the four gaps of 8 units between them fill 30% of the box. Being a bare sum, it
 * works only inside a `calc`.
 */
const SEGMENT = `(30% - ${SEGMENTS - 1} * ${units(8)}) / ${SEGMENTS}`

/** How strong lights and lines are. */
const [glow, edge, detail] = [0.42, 0.28, 0.56]

/**
 * The path follows the upper left corner; `corners` places it and the rotation by quarter turns
 * fits it to the other three.
 */
const bracket = (isUpper: boolean) =>
  picture(
    40,
    `<path d="M1 20V6L6 1H20" stroke="${tint(PRIMARY, detail)}" stroke-width="1.5"/>
    <circle cx="6" cy="6" r="2" fill="${tint(PRIMARY, detail)}"/>
    ${isUpper ? `<circle cx="6" cy="6" r="4" stroke="${tint(PRIMARY, detail * 0.5)}" stroke-width=".5"/>` : ''}`,
  )

/**
 * Pieces run from 35% to 65% of the height, one percent outside the rail, and fade downwards.
 */
const segment = (side: 'left' | 'right', index: number): Layer => ({
  [side]: inside(side, -1),
  top: `calc(35% + ${index} * (${SEGMENT} + ${units(8)}))`,
  width: units(3),
  height: `calc(${SEGMENT})`,
  background: `linear-gradient(${tint(PRIMARY, detail * 0.6)}, transparent)`,
  boxShadow: shine([tint(PRIMARY, detail * 0.4), 6]),
})

const across = (side: 'top' | 'bottom'): Layer => ({
  [side]: inside(side, 15),
  left: '35%',
  right: '35%',
  height: units(1),
  background: fading('90deg', tint(PRIMARY, edge)),
})

/**
 * The line starts where the clear part stops, at 30 units, and ends at 31, which gives it sharp
 * edges.
 */
const grid = (direction: string) =>
  `repeating-linear-gradient(${direction}, transparent 0 ${units(30)}, ${tint(PRIMARY, 8 / 255)} 0 ${units(31)})`

export default [
  {
    ...frame(-2, '46% / 23%'),
    border: line(1, tint(PRIMARY, edge)),
    boxShadow: shine(
      [tint(PRIMARY, glow), 40],
      [tint(PRIMARY, glow * 0.5), 80],
      [tint(PRIMARY, glow * 0.3), 30, 'inset'],
    ),
  },
  {
    ...frame(3, '38% / 16%'),
    border: line(1, tint(SECONDARY, edge * 0.5)),
    boxShadow: shine([tint(SECONDARY, glow * 0.4), 20], [tint(SECONDARY, glow * 0.2), 40, 'inset']),
  },
  ...corners(2, 40, (turns) => ({ background: bracket(turns < 2), rotate: `${turns * 90}deg` })),
  across('top'),
  across('bottom'),
  ...[0, 2, 4].map((index) => segment('left', index)),
  ...[1, 3].map((index) => segment('right', index)),
  haze(60, 40, tint(PRIMARY, glow * 0.15), 40),
  {
    ...frame(0, '40% / 18%'),
    background: `${grid('0deg')}, ${grid('90deg')}`,
    opacity: 0.35,
  },
  {
    top: inside('top', 1),
    left: '30%',
    right: '30%',
    height: units(2),
    background: `linear-gradient(90deg, transparent, ${tint(PRIMARY, detail * 0.5)} 30%, ${tint(PRIMARY, detail)}, ${tint(PRIMARY, detail * 0.5)} 70%, transparent)`,
    filter: `blur(${units(1)})`,
  },
] satisfies Layer[]
