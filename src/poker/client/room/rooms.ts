/** What lies behind a table, by the id of its glow. */
interface Room {
  /** Without its ending. */
  image: string
  /** Laid evenly over the picture. */
  overlayColor: string
  /** How black its edges are, from 0 to 1. */
  vignetteIntensity: number
  /** Of the light in the middle. */
  glowColor: string
  /** What is seen until the picture is there: shades from top to bottom, and lights over them. */
  shades: readonly string[]
  /**
   * Complete CSS background layers, made by the helpers below; an earlier one covers a later one.
   */
  lights: readonly string[]
}

type Edge = 'top' | 'bottom' | 'left' | 'right'
/**
 * Channels from 0 to 255, kept as numbers so that one colour can be used at many opacities.
 */
type Colour = readonly [red: number, green: number, blue: number]

/**
 * tint(CYAN, 0.5) gives "rgb(0 212 255 / 0.5)".
 */
const tint = (colour: Colour, opacity: number) => `rgb(${colour.join(' ')} / ${opacity})`

/**
 * A gradient names the side it runs towards, so a light that enters at the top needs "to bottom".
 */
const OPPOSITE: Record<Edge, Edge> = { top: 'bottom', bottom: 'top', left: 'right', right: 'left' }

/** A light that enters from an edge and reaches so far, in percent. */
const band = (edge: Edge, percent: number, colour: string) => {
  // The percentage is the depth of the band, and the other dimension is filled. band('top', 28, c)
  // becomes "linear-gradient(to bottom, c, transparent) top / 100% 28% no-repeat"; without
  // no-repeat the strip would be tiled over the whole room.
  const size = edge === 'top' || edge === 'bottom' ? `100% ${percent}%` : `${percent}% 100%`
  return `linear-gradient(to ${OPPOSITE[edge]}, ${colour}, transparent) ${edge} / ${size} no-repeat`
}

/**
 * Both sides share the left colour unless a second one is given.
 */
const sides = (percent: number, left: string, right = left) => [
  band('left', percent, left),
  band('right', percent, right),
]

/** A thin light along an edge, or so many pixels inside. */
const line = (edge: 'top' | 'bottom', width: number, colours: readonly string[], inside = 0) =>
  `linear-gradient(90deg, transparent, ${colours.join(', ')}, transparent) left 0 ${edge} ${inside}px / 100% ${width}px no-repeat`

/**
 * The place is used twice, as the centre of the gradient inside its box and as the position of
 * that box. The light is gone at 60% of the way, so corner('left top', 30, 25, c) reaches 18% of
 * the room's width and 15% of its height.
 */
const corner = (place: string, width: number, height: number, colour: string) =>
  `radial-gradient(farthest-side at ${place}, ${colour}, transparent 60%) ${place} / ${width}% ${height}% no-repeat`

/**
 * A vertical line over the full height; unlike `line`, it doesn't fade out at its ends. As a
 * background position, '100%' sets the line's right edge against the room's right edge, so it
 * stays in view.
 */
const upright = (x: string, width: number, colours: readonly string[]) =>
  `linear-gradient(${colours.join(', ')}) ${x} / ${width}px 100% no-repeat`

/**
 * Twelve dots whose places follow from their index instead of chance, so the sky is the same on
 * every load. Size repeats after three stars and opacity after four, so no two of the twelve share
 * both.
 */
const stars = (edge: 'top' | 'bottom', white: number) =>
  Array.from({ length: 12 }, (_, index) => {
    // A radius of 2, 3 or 4 pixels; the box below is twice as wide.
    const size = 2 + (index % 3)
    // Star 4 lies at 40% across and 8% in from the top, or at 40% and 7% from the bottom. The
    // remainders keep the depth within 3 to 13% at the top and 3 to 11% at the bottom, while the
    // stars spread over the width.
    const [x, y] =
      edge === 'top' ? [8 + 8 * index, 3 + ((5 * index) % 15)] : [12 + 7 * index, 3 + ((4 * index) % 12)]
    // Four steps from 0.25 to 0.61, scaled by white: star 1 with white 0.9 gets 0.37 × 0.9,
    // written as 0.33.
    const colour = `rgb(255 255 255 / ${(white * (0.25 + (index % 4) * 0.12)).toFixed(2)})`
    return `radial-gradient(closest-side, ${colour}, transparent) left ${x}% ${edge} ${y}% / ${size * 2}px ${size * 2}px no-repeat`
  })

const CYAN: Colour = [0, 212, 255]
const MAGENTA: Colour = [255, 0, 255]
const GREEN: Colour = [0, 255, 65]
const VIOLET: Colour = [155, 89, 182]
const BLUE: Colour = [52, 152, 219]
const PINK: Colour = [255, 20, 147]
const GOLD: Colour = [255, 215, 0]
const SKY: Colour = [0, 191, 255]
const LIME: Colour = [57, 255, 20]
const BRASS: Colour = [212, 175, 55]
const BROWN: Colour = [139, 90, 43]
const COPPER: Colour = [184, 115, 51]
const SADDLE: Colour = [139, 69, 19]
const STRAW: Colour = [180, 150, 50]

/**
 * Half opaque, in the order in which they run down the left edge in vegas; that line adds pink
 * again to end as it began.
 */
const NEON = [PINK, SKY, LIME, GOLD].map((colour) => tint(colour, 0.5))

/**
 * Lights shared by mafia and western: a line and a band at the top and at the bottom, and faint
 * sides in the top colour.
 */
const saloon = (top: Colour, bottom: Colour) => [
  line('top', 2, [tint(top, 0.5)]),
  line('bottom', 2, [tint(bottom, 0.4)]),
  band('top', 28, tint(top, 0.18)),
  band('bottom', 28, tint(bottom, 0.15)),
  ...sides(10, tint(top, 0.06)),
]

/**
 * Stands in for an id without a room, and is the base of mafia, which keeps its picture and
 * overlay but sets its own shades and lights. With no lights, the shades are the whole background.
 */
const NONE: Room = {
  image: 'brennick-background',
  overlayColor: 'rgb(15 10 5 / 0.45)',
  vignetteIntensity: 0.6,
  glowColor: 'rgb(200 160 80 / 0.12)',
  shades: ['#0a1520', '#050a0f', '#020508', '#050a0f', '#000000'],
  lights: [],
}

/**
 * The keys are the glow ids given to getRoomBackgroundPreset. An id doesn't tell the picture:
 * cosmic shows 'underground-background', and elegant shows 'cosmic-background'.
 */
const ROOMS: Record<string, Room> = {
  cyberpunk: {
    image: 'cyberpunk-background',
    overlayColor: 'rgb(5 5 15 / 0.35)',
    vignetteIntensity: 0.5,
    glowColor: 'rgb(0 200 255 / 0.1)',
    shades: ['#0a0a1a', '#0d0d25 10%', '#080815 30%', '#050510 50%', '#080815 70%', '#0d0d25 90%', '#0a0a1a'],
    lights: [
      line('top', 3, [tint(CYAN, 0.6), tint(MAGENTA, 0.4)]),
      line('top', 1, [tint(CYAN, 0.3), tint(MAGENTA, 0.2)], 12),
      line('bottom', 3, [tint(MAGENTA, 0.5), tint(CYAN, 0.4)]),
      line('bottom', 1, [tint(MAGENTA, 0.25), tint(CYAN, 0.15)], 12),
      corner('left top', 30, 25, tint(CYAN, 0.25)),
      corner('right top', 30, 25, tint(MAGENTA, 0.22)),
      corner('left bottom', 30, 25, tint(MAGENTA, 0.2)),
      corner('right bottom', 30, 25, tint(CYAN, 0.2)),
      band('top', 35, tint(CYAN, 0.22)),
      band('bottom', 35, tint(MAGENTA, 0.2)),
      ...sides(15, tint(CYAN, 0.08), tint(MAGENTA, 0.08)),
    ],
  },
  matrix: {
    image: 'matrix-background',
    overlayColor: 'rgb(0 10 0 / 0.4)',
    vignetteIntensity: 0.6,
    glowColor: 'rgb(0 255 100 / 0.1)',
    shades: ['#001a00', '#001200', '#000a00', '#001200', '#000500'],
    lights: [
      line('top', 2, [tint(GREEN, 0.6)]),
      line('bottom', 2, [tint(GREEN, 0.5)]),
      band('top', 30, tint(GREEN, 0.2)),
      band('bottom', 30, tint(GREEN, 0.18)),
      ...sides(12, tint(GREEN, 0.1)),
      ...[10, 25, 40, 55, 70, 85].map((x, index) => {
        // 0.3, 0.45 and 0.6 in turn, so neighbouring lines differ in brightness.
        const strength = 0.3 + (index % 3) * 0.15
        // A colour stop, dimmed by the line's strength: shade(0.4, 0) on the first line has an
        // opacity of 0.12.
        const shade = (opacity: number, at: number) => `${tint(GREEN, opacity * strength)} ${at}%`
        // The stop of zero opacity at 40% breaks the line, which then brightens again towards the
        // bottom.
        return upright(`${x}%`, 1, [
          shade(0.4, 0),
          shade(0.2, 20),
          shade(0, 40),
          shade(0.15, 60),
          shade(0.3, 80),
          shade(0.4, 100),
        ])
      }),
    ],
  },
  cosmic: {
    image: 'underground-background',
    overlayColor: 'rgb(10 5 5 / 0.5)',
    vignetteIntensity: 0.7,
    glowColor: 'rgb(200 50 50 / 0.12)',
    shades: ['#0a0515', '#080410', '#050208', '#080410', '#020105'],
    lights: [
      ...stars('top', 0.9),
      ...stars('bottom', 0.85),
      line('top', 2, [tint(VIOLET, 0.5), tint(BLUE, 0.4)]),
      line('bottom', 2, [tint(BLUE, 0.4), tint(VIOLET, 0.3)]),
      band('top', 30, tint(VIOLET, 0.22)),
      band('bottom', 30, tint(BLUE, 0.18)),
      ...sides(15, tint(VIOLET, 0.1), tint(BLUE, 0.08)),
    ],
  },
  vegas: {
    image: 'vegas-background',
    overlayColor: 'rgb(30 10 20 / 0.3)',
    vignetteIntensity: 0.45,
    glowColor: 'rgb(255 200 100 / 0.12)',
    shades: ['#150510', '#100408', '#080205', '#100408', '#050102'],
    lights: [
      upright('0', 3, [...NEON, tint(PINK, 0.5)]),
      upright('100%', 3, [tint(SKY, 0.5), tint(PINK, 0.5), tint(GOLD, 0.5), tint(LIME, 0.5), tint(SKY, 0.5)]),
      line('top', 3, [tint(PINK, 0.7), tint(GOLD, 0.5), tint(SKY, 0.4)]),
      line('top', 1, [tint(GOLD, 0.3), tint(PINK, 0.2)], 16),
      line('bottom', 3, [tint(LIME, 0.5), tint(SKY, 0.4), tint(PINK, 0.6)]),
      line('bottom', 1, [tint(SKY, 0.25), tint(GOLD, 0.2)], 16),
      corner('left top', 25, 20, tint(PINK, 0.3)),
      corner('right top', 25, 20, tint(SKY, 0.25)),
      corner('left bottom', 25, 20, tint(LIME, 0.2)),
      corner('right bottom', 25, 20, tint(GOLD, 0.25)),
      band('top', 30, tint(PINK, 0.25)),
      band('bottom', 30, tint(GOLD, 0.2)),
    ],
  },
  mafia: {
    ...NONE,
    shades: ['#1a1510', '#0f0c08', '#0a0805', '#0f0c08', '#050402'],
    lights: saloon(BRASS, BROWN),
  },
  western: {
    image: 'loft-background',
    overlayColor: 'rgb(20 12 5 / 0.4)',
    vignetteIntensity: 0.6,
    glowColor: 'rgb(255 140 50 / 0.15)',
    shades: ['#1a1008', '#120c05', '#0a0604', '#120c05', '#050302'],
    lights: saloon(COPPER, SADDLE),
  },
  elegant: {
    image: 'cosmic-background',
    overlayColor: 'rgb(10 10 25 / 0.35)',
    vignetteIntensity: 0.5,
    glowColor: 'rgb(150 100 255 / 0.12)',
    shades: ['#12100e', '#0d0b09', '#080706', '#0d0b09', '#040403'],
    lights: [
      line('top', 1, [tint(BRASS, 0.4)]),
      line('bottom', 1, [tint(STRAW, 0.35)]),
      band('top', 25, tint(BRASS, 0.12)),
      band('bottom', 25, tint(STRAW, 0.1)),
    ],
  },
}

/**
 * Ids must match a key exactly, including case; others get NONE, so the caller needs no check of
 * its own.
 */
export const getRoomBackgroundPreset = (glowStyleId: string): Room => ROOMS[glowStyleId] ?? NONE
