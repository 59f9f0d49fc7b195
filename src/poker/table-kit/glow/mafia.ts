/*
 * Describes a glow of old gold and dark red: two frames, a flourish in each corner, a haze, two
 * side lines and a faint lattice. `TableGlow` loads the list and paints it in this order.
 */
import { corners, frame, haze, inside, type Layer, line, picture, shine, tint, units } from './layers.ts'

const GOLD = '#d4a574'
const BRONZE = '#8b6914'
const DARK_RED = '#8b0000'

/** How strong lights and lines are. */
const [glow, detail] = [0.4, 0.56]

/**
 * One picture serves all corners, because `corners` is given a quarter turn more for each.
 */
const flourish = picture(
  50,
  `<path d="M2 42C2 18 18 2 42 2M9 34C9 20 20 9 34 9" stroke="${tint(GOLD, detail)}" stroke-width="1.5"/>
  <circle cx="5" cy="5" r="3" fill="${tint(GOLD, detail * 0.8)}"/>`,
)

/**
 * The gradient runs towards its own side, so the line is brightest near the rail and vanishes
 * towards the middle.
 */
const accent = (side: 'left' | 'right'): Layer => ({
  [side]: inside(side, 5),
  top: '50%',
  width: '15%',
  height: units(1),
  background: `linear-gradient(to ${side}, transparent, ${tint(GOLD, detail * 0.5)})`,
})

/**
 * Used at 45 and -45 degrees, whose lines cross into diamonds.
 */
const hatch = (degrees: number) =>
  `repeating-linear-gradient(${degrees}deg, transparent 0 ${units(20)}, ${tint(GOLD, 5 / 255)} 0 ${units(21)})`

export default [
  {
    ...frame(-1, '46% / 23%'),
    border: line(2, tint(GOLD, detail * 0.6)),
    boxShadow: shine(
      [tint(GOLD, glow), 30],
      [tint(BRONZE, glow * 0.4), 60],
      [tint(GOLD, glow * 0.2), 20, 'inset'],
    ),
  },
  {
    ...frame(2, '40% / 18%'),
    border: line(1, tint(DARK_RED, detail * 0.3)),
    boxShadow: shine([tint(DARK_RED, glow * 0.3), 30, 'inset']),
  },
  ...corners(0, 50, (turns) => ({ background: flourish, rotate: `${turns * 90}deg` })),
  haze(50, 35, tint(GOLD, glow * 0.12), 30),
  accent('left'),
  accent('right'),
  {
    ...frame(0, '40% / 18%'),
    background: `${hatch(45)}, ${hatch(-45)}`,
    opacity: 0.48,
  },
] satisfies Layer[]
