/*
 * Describes a night sky around the table as a fixed list of layers: two lit frames, twelve stars,
 * soft clouds, two streaks and a flattened ring. The default export is what `TableGlow` loads and
 * draws, from the lowest layer to the highest. All values are computed once, when the module is
 * loaded.
 */
import { frame, inside, type Layer, line, shine, tint, units } from './layers.ts'

const PURPLE = '#9b59b6'
const BLUE = '#3498db'
const STAR = '#ecf0f1'
const RED = '#e74c3c'

const patch = (colour: string, place: string, end: number) =>
  `radial-gradient(ellipse at ${place}, ${colour}, transparent ${end}%)`

/** How strong lights and lines are. */
const [glow, detail] = [0.4, 0.64]

/**
 * Sine and cosine scatter the stars without chance, so they stand in the same places on every
 * load. Index 0 lands at 25% from the left and 50% from the top, 2 units wide, with opacity 0.64 *
 * 0.4 = 0.256. Size and opacity repeat every three stars.
 */
const stars = Array.from({ length: 12 }, (_, index): Layer => {
  const size = 2 + (index % 3)
  return {
    left: `${25 + 25 * Math.sin(2.5 * index)}%`,
    top: `${20 + 30 * Math.cos(3.1 * index)}%`,
    width: units(size),
    height: units(size),
    borderRadius: '50%',
    background: STAR,
    boxShadow: shine([STAR, 2 * size]),
    opacity: detail * (0.4 + 0.2 * (index % 3)),
  }
})

/**
 * The order is the order of painting, so the stars lie over both frames and under the clouds.
 * Tints such as `8 / 255` name the exact hex digits, here `08`.
 */
export default [
  {
    ...frame(-3, '46% / 23%'),
    border: line(1, tint(BLUE, detail * 0.4)),
    boxShadow: shine(
      [tint(PURPLE, glow), 50],
      [tint(BLUE, glow * 0.5), 100],
      [tint(PURPLE, glow * 0.3), 40, 'inset'],
    ),
  },
  {
    ...frame(2, '40% / 18%'),
    border: line(1, tint(PURPLE, detail * 0.3)),
    boxShadow: shine([tint(RED, glow * 0.3), 20], [tint(BLUE, glow * 0.2), 30, 'inset']),
  },
  ...stars,
  {
    inset: '30% 20%',
    background: `${patch(tint(PURPLE, glow * 0.2), '40% 50%', 50)}, ${patch(tint(BLUE, glow * 0.15), '60% 50%', 50)}`,
    filter: `blur(${units(25)})`,
  },
  {
    top: inside('top', 10),
    left: '25%',
    width: '20%',
    height: units(1),
    background: `linear-gradient(90deg, ${tint(STAR, detail * 0.6)}, transparent)`,
    rotate: '-15deg',
  },
  {
    bottom: inside('bottom', 15),
    right: '30%',
    width: '15%',
    height: units(1),
    background: `linear-gradient(-90deg, ${tint(STAR, detail * 0.5)}, transparent)`,
    rotate: '10deg',
  },
  {
    inset: '37.5% 15%',
    border: line(1, tint(BLUE, detail * 0.15)),
    borderRadius: '50%',
    transform: 'rotateX(75deg)',
  },
  {
    ...frame(0, '40% / 18%'),
    background: `${patch(tint(PURPLE, 8 / 255), '30% 30%', 40)}, ${patch(tint(BLUE, 6 / 255), '70% 70%', 40)}`,
    opacity: 0.8,
  },
] satisfies Layer[]
