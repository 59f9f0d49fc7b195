/*
 * Describes a green glow with falling streaks, a chip in each corner, fine scan lines and a bright
 * bar at either side. `TableGlow` loads the list and paints it in this order, so the bars end up
 * on top.
 */
import { corners, frame, haze, inside, type Layer, line, picture, shine, tint, units } from './layers.ts'

const GREEN = '#00ff41'
const DARK = '#003b00'
const BRIGHT = '#39ff14'

/** How strong lights and lines are. */
const [glow, detail] = [0.4, 0.56]

/**
 * Eight streaks stand from 15% to 85% of the width. Their stops move down with the index, from 10,
 * 30 and 60% to 45, 51 and 74%. From index 11 on the first stop would pass the second, so more
 * streaks need other factors.
 */
const rain = Array.from(
  { length: 8 },
  (_, index): Layer => ({
    left: `${15 + 10 * index}%`,
    top: inside('top', 0),
    bottom: inside('bottom', 0),
    width: units(1),
    background: `linear-gradient(transparent, ${tint(GREEN, detail * 0.2)} ${10 + 5 * index}%, ${tint(BRIGHT, detail * 0.4)} ${30 + 3 * index}%, ${tint(GREEN, detail * 0.15)} ${60 + 2 * index}%, transparent)`,
    opacity: 0.5 + 0.15 * (index % 3),
  }),
)

/**
 * Not turned with the corner, so its traces lie level in all four.
 */
const chip = picture(
  30,
  `<rect x="2" y="2" width="26" height="26" stroke="${tint(GREEN, detail * 0.6)}"/>
  <path d="M7 13h16M7 18h10M7 23h13" stroke="${tint(GREEN, detail * 0.4)}"/>
  <circle cx="7" cy="7" r="1.5" fill="${tint(BRIGHT, detail)}"/>`,
)

/**
 * Stands half a percent outside the rail, along the middle half of the height.
 */
const bar = (side: 'left' | 'right'): Layer => ({
  [side]: inside(side, -0.5),
  top: '25%',
  bottom: '25%',
  width: units(2),
  background: `linear-gradient(transparent, ${tint(GREEN, detail * 0.8)} 20%, ${tint(BRIGHT, detail)}, ${tint(GREEN, detail * 0.8)} 80%, transparent)`,
  boxShadow: shine([tint(GREEN, glow * 0.5), 8]),
})

export default [
  {
    ...frame(-1.5, '46% / 23%'),
    border: line(1, tint(GREEN, detail * 0.5)),
    boxShadow: shine(
      [tint(GREEN, glow), 40],
      [tint(DARK, glow * 0.6), 80],
      [tint(GREEN, glow * 0.2), 30, 'inset'],
    ),
  },
  { ...frame(3, '38% / 16%'), border: line(1, tint(GREEN, detail * 0.3)) },
  ...rain,
  ...corners(2, 30, () => ({ background: chip })),
  haze(55, 35, tint(GREEN, glow * 0.15), 35),
  {
    ...frame(0, '40% / 18%'),
    background: `repeating-linear-gradient(transparent 0 ${units(8)}, ${tint(GREEN, 4 / 255)} 0 ${units(9)})`,
    opacity: 0.48,
  },
  bar('left'),
  bar('right'),
] satisfies Layer[]
