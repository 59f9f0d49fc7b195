/*
 * Builds a list of style layers that dress the poker table in copper, saddle brown and orange.
 * Small factories make the parts that occur on two sides or in four corners, and the exported
 * array joins them with two frames and a haze. Opacities derive from the two shared strengths, so
 * changing one shifts the layers that use it together.
 */
import { fading, frame, haze, inside, type Layer, line, shine, tint, units } from './layers.ts'

const COPPER = '#b87333'
const SADDLE = '#8b4513'
const ORANGE = '#ff8c00'

/** How strong lights and lines are. */
const [glow, detail] = [0.4, 0.56]

const rivet = (vertical: 'top' | 'bottom', horizontal: 'left' | 'right'): Layer => ({
  [vertical]: inside(vertical, 3),
  [horizontal]: inside(horizontal, 8),
  width: units(12),
  height: units(12),
  border: line(1, tint(COPPER, detail)),
  borderRadius: '50%',
  background: `radial-gradient(circle at 30% 30%, ${COPPER}, ${SADDLE})`,
  boxShadow: `${shine([tint(ORANGE, glow * 0.5), 8])}, inset 0 ${units(-2)} ${units(4)} rgb(0 0 0 / 50%)`,
})

/**
 * Cutting 40% off at both ends leaves a bar over the middle fifth of the height.
 */
const bar = (side: 'left' | 'right'): Layer => ({
  [side]: inside(side, -0.5),
  top: '40%',
  bottom: '40%',
  width: units(4),
  background: fading('180deg', tint(COPPER, detail * 0.6)),
})

/**
 * The pattern repeats after 8 units: 4 coloured, then 4 clear.
 */
const stitches = (side: 'top' | 'bottom'): Layer => ({
  [side]: inside(side, 8),
  left: '35%',
  right: '35%',
  height: units(2),
  background: `repeating-linear-gradient(90deg, ${tint(SADDLE, detail * 0.4)} 0 ${units(4)}, transparent 0 ${units(8)})`,
})

export default [
  {
    ...frame(-1.5, '46% / 23%'),
    border: line(3, tint(COPPER, detail * 0.7)),
    boxShadow: shine(
      [tint(COPPER, glow), 25],
      [tint(SADDLE, glow * 0.4), 50],
      [tint(ORANGE, glow * 0.2), 15, 'inset'],
    ),
  },
  { ...frame(1, '42% / 20%'), border: line(1, tint(SADDLE, detail * 0.4), 'dashed') },
  rivet('top', 'left'),
  rivet('top', 'right'),
  rivet('bottom', 'left'),
  rivet('bottom', 'right'),
  haze(45, 30, tint(ORANGE, glow * 0.15), 35, 60),
  bar('left'),
  bar('right'),
  stitches('top'),
  stitches('bottom'),
] satisfies Layer[]
