/*
 * Describes a bright glow of four neon colours: two frames, a diamond in each corner, rows of
 * bulbs above and below, a golden haze and a striped bar at either side. `TableGlow` loads the
 * list and paints it in this order.
 */
import { corners, frame, haze, inside, type Layer, line, picture, shine, tint, units } from './layers.ts'

const PINK = '#ff1493'
const SKY = '#00bfff'
const NEON = '#39ff14'
const GOLD = '#ffd700'

/**
 * Follows the clockwise order of `corners`: pink upper left, sky upper right, gold lower right,
 * neon lower left.
 */
const CORNER_COLOURS = [PINK, SKY, GOLD, NEON]

/** How strong lights and lines are. */
const [glow, detail] = [0.48, 0.64]

const diamond = (colour = GOLD) =>
  picture(
    20,
    `<path d="M10 1l9 9-9 9-9-9z" stroke="${tint(colour, detail)}" stroke-width="1.5"/>
    <circle cx="10" cy="10" r="2" fill="${tint(colour, detail * 0.8)}"/>`,
  )

/**
 * Spreads the bulbs evenly from 30% to 70%. Five colours give shares of 0, 0.25, 0.5, 0.75 and 1;
 * taking the bulb's own 8 units off the way keeps the last one within 70%. At least two colours
 * are needed, as one would divide by zero.
 */
const bulbs = (side: 'top' | 'bottom', colours: string[]) =>
  colours.map(
    (colour, index): Layer => ({
      [side]: inside(side, 12),
      left: `calc(30% + ${index / (colours.length - 1)} * (40% - ${units(8)}))`,
      width: units(8),
      height: units(4),
      borderRadius: units(2),
      background: tint(colour, detail),
      boxShadow: shine([colour, 8]),
    }),
  )

/**
 * The stripes blend into each other from top to bottom, while the light around them has one colour
 * of its own.
 */
const bar = (side: 'left' | 'right', colours: string[], light: string): Layer => ({
  [side]: inside(side, -0.5),
  top: '30%',
  bottom: '30%',
  width: units(3),
  background: `linear-gradient(${colours.map((colour) => tint(colour, detail * 0.6)).join(', ')})`,
  boxShadow: shine([tint(light, glow * 0.4), 10]),
})

export default [
  {
    ...frame(-2, '46% / 23%'),
    border: line(2, tint(PINK, detail * 0.7)),
    boxShadow: shine([tint(PINK, glow), 30], [tint(SKY, glow * 0.6), 60], [tint(NEON, glow * 0.3), 90]),
  },
  {
    ...frame(2, '40% / 18%'),
    border: line(1, tint(SKY, detail * 0.5)),
    boxShadow: shine([tint(SKY, glow * 0.5), 15], [tint(PINK, glow * 0.2), 20, 'inset']),
  },
  ...corners(5, 20, (turns) => ({ background: diamond(CORNER_COLOURS[turns]) })),
  ...bulbs('top', [PINK, SKY, NEON, GOLD, PINK]),
  ...bulbs('bottom', [GOLD, NEON, SKY, PINK, GOLD]),
  haze(50, 35, tint(GOLD, glow * 0.2), 30, 60),
  bar('left', [PINK, SKY, NEON], PINK),
  bar('right', [NEON, SKY, PINK], NEON),
] satisfies Layer[]
