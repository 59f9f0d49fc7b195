/*
 * Describes a quiet glow of white, silver and gold: two thin frames, a dot near each corner, a
 * haze and short lines at the four sides. `TableGlow` loads the list and paints it in this order.
 */
import { fading, frame, haze, inside, type Layer, line, shine, tint, units } from './layers.ts'

const WHITE = '#f8f8f8'
const SILVER = '#9ca3af'
const GOLD = '#d4af37'

/** How strong lights and lines are. */
const [glow, detail] = [0.32, 0.48]

/**
 * The element's opacity of 0.24 dims the dot and its light together, on top of the light's own
 * tint.
 */
const dot = (vertical: 'top' | 'bottom', horizontal: 'left' | 'right'): Layer => ({
  [vertical]: inside(vertical, 4),
  [horizontal]: inside(horizontal, 6),
  width: units(6),
  height: units(6),
  borderRadius: '50%',
  background: GOLD,
  boxShadow: shine([tint(GOLD, glow * 0.4), 4]),
  opacity: detail * 0.5,
})

/**
 * The same distance on both sides keeps the line centred: 30 leaves it 40% wide, 35 leaves it 30%.
 */
const across = (side: 'top' | 'bottom', from: number, colour: string): Layer => ({
  [side]: inside(side, 2),
  left: `${from}%`,
  right: `${from}%`,
  height: units(1),
  background: fading('90deg', colour),
})

/**
 * Covers the middle fifth of the height and fades out at both ends.
 */
const down = (side: 'left' | 'right'): Layer => ({
  [side]: inside(side, 2),
  top: '40%',
  bottom: '40%',
  width: units(1),
  background: fading('180deg', tint(GOLD, detail * 0.3)),
})

export default [
  {
    ...frame(-1, '46% / 23%'),
    border: line(1, tint(WHITE, detail * 0.2)),
    boxShadow: shine(
      [tint(WHITE, glow * 0.3), 40],
      [tint(SILVER, glow * 0.15), 80],
      [tint(WHITE, glow * 0.1), 20, 'inset'],
    ),
  },
  { ...frame(1, '42% / 20%'), border: line(1, tint(GOLD, detail * 0.25)) },
  dot('top', 'left'),
  dot('top', 'right'),
  dot('bottom', 'left'),
  dot('bottom', 'right'),
  haze(70, 45, tint(WHITE, glow * 0.08), 50),
  across('top', 30, tint(WHITE, detail * 0.3)),
  across('bottom', 35, tint(SILVER, detail * 0.2)),
  down('left'),
  down('right'),
] satisfies Layer[]
