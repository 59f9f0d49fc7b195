/*
 * Draws a neon glow around the table in two colours, with strength and insets set by props. Small
 * helpers build the repeated parts from the chosen colours, and the result is one list of layers
 * for `Glow`, where later layers are painted over earlier ones. Positions are counted from the
 * rail or from the box, and sizes in table units.
 */
import { Glow } from './Glow.tsx'
import {
  corners,
  fading,
  frame,
  type GlowProps,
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
 * Both colours must be written as `#rrggbb`, because `tint` appends two hex digits of opacity to
 * them.
 */
interface Props extends GlowProps {
  primaryColor?: string
  secondaryColor?: string
}

const SEGMENTS = 5
/**
 * Height of one of five pieces that share 30% of the box with four gaps of 8 units. It has no
 * `calc` of its own, so that it can be put into larger sums.
 */
const SEGMENT = `(30% - ${SEGMENTS - 1} * ${units(8)}) / ${SEGMENTS}`

export default function TableGlowCyberpunk({
  primaryColor: primary = '#00d4ff',
  secondaryColor: secondary = '#ff00ff',
  intensity = 0.8,
  tableInsets,
}: Props) {
  // The default 0.8 gives 0.48, 0.32 and 0.64. An intensity above 1.25 would lift `detail` over 1,
  // and `tint` would then write three digits and spoil the colour.
  const [glow, edge, detail] = [0.6 * intensity, 0.4 * intensity, 0.8 * intensity]

  // Drawn for the upper left corner and turned for the others; the upper two also get a ring
  // around the dot.
  const bracket = (isUpper: boolean) =>
    picture(
      40,
      `<path d="M1 20V6L6 1H20" stroke="${tint(primary, detail)}" stroke-width="1.5"/>
      <circle cx="6" cy="6" r="2" fill="${tint(primary, detail)}"/>
      ${isUpper ? `<circle cx="6" cy="6" r="4" stroke="${tint(primary, detail * 0.5)}" stroke-width=".5"/>` : ''}`,
    )

  // Index 0 starts at 35% and index 4 ends at 65%. The left side takes 0, 2 and 4 and the right 1
  // and 3, so the pieces alternate across the table.
  const segment = (side: 'left' | 'right', index: number): Layer => ({
    [side]: inside(side, -1),
    top: `calc(35% + ${index} * (${SEGMENT} + ${units(8)}))`,
    width: units(3),
    height: `calc(${SEGMENT})`,
    background: `linear-gradient(${tint(primary, detail * 0.6)}, transparent)`,
    boxShadow: shine([tint(primary, detail * 0.4), 6]),
  })

  const across = (side: 'top' | 'bottom'): Layer => ({
    [side]: inside(side, 15),
    left: '35%',
    right: '35%',
    height: units(1),
    background: fading('90deg', tint(primary, edge)),
  })

  // A line one unit thick after every 30 clear units; two directions laid over each other make the
  // squares.
  const grid = (direction: string) =>
    `repeating-linear-gradient(${direction}, transparent 0 ${units(30)}, ${tint(primary, 8 / 255)} 0 ${units(31)})`

  return (
    <Glow
      tableInsets={tableInsets}
      layers={[
        {
          ...frame(-2, '46% / 23%'),
          border: line(1, tint(primary, edge)),
          boxShadow: shine(
            [tint(primary, glow), 40],
            [tint(primary, glow * 0.5), 80],
            [tint(primary, glow * 0.3), 30, 'inset'],
          ),
        },
        {
          ...frame(3, '38% / 16%'),
          border: line(1, tint(secondary, edge * 0.5)),
          boxShadow: shine([tint(secondary, glow * 0.4), 20], [tint(secondary, glow * 0.2), 40, 'inset']),
        },
        ...corners(2, 40, (turns) => ({ background: bracket(turns < 2), rotate: `${turns * 90}deg` })),
        across('top'),
        across('bottom'),
        ...[0, 2, 4].map((index) => segment('left', index)),
        ...[1, 3].map((index) => segment('right', index)),
        haze(60, 40, tint(primary, glow * 0.15), 40),
        {
          ...frame(0, '40% / 18%'),
          background: `${grid('0deg')}, ${grid('90deg')}`,
          opacity: intensity * 0.5,
        },
        {
          top: inside('top', 1),
          left: '30%',
          right: '30%',
          height: units(2),
          background: `linear-gradient(90deg, transparent, ${tint(primary, detail * 0.5)} 30%, ${tint(primary, detail)}, ${tint(primary, detail * 0.5)} 70%, transparent)`,
          filter: `blur(${units(1)})`,
        },
      ]}
    />
  )
}
