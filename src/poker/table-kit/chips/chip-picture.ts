import { CHIP_COLORS, type ChipColour } from './chips.ts'

const times = <T>(count: number, make: (index: number) => T) =>
  Array.from({ length: count }, (_, n) => make(n))

/** A point of the face; angles run clockwise from twelve o'clock. */
function at(radius: number, angle: number): string {
  const turn = ((angle - 90) * Math.PI) / 180
  return `${(50 + radius * Math.cos(turn)).toFixed(1)} ${(50 + radius * Math.sin(turn)).toFixed(1)}`
}

/** A piece of the ring between two radii, from one angle to another. */
function segment(inner: number, outer: number, from: number, to: number): string {
  return `M${at(outer, from)}A${outer} ${outer} 0 0 1 ${at(outer, to)}L${at(inner, to)}A${inner} ${inner} 0 0 0 ${at(inner, from)}Z`
}

const SPADE = 'M50 34c5 7 13 11 13 19 0 5-7 9-11 4 0 4 2 6 4 8H44c2-2 4-4 4-8-4 5-11 1-11-4 0-8 8-12 13-19Z'

/** A chip lies a little tilted: its face is a circle seen from above, its edge shows below. */
const FACE_HEIGHT = 0.84
const THICKNESS = 13

function drawFace([main, light, dark, edge, insert, insertLight, symbol]: readonly string[], isTop: boolean) {
  if (!isTop) return `<circle cx="50" cy="50" r="48" fill="${edge}"/>`
  const inserts = times(8, (n) => segment(36, 47, n * 45 - 10, n * 45 + 10)).join('')
  const dots = times(8, (n) =>
    [
      [22.5, 35],
      [14.5, 41],
      [30.5, 41],
    ].map(([angle = 0, radius = 0]) => `M${at(radius, n * 45 + angle)}h0`),
  )
  const ring = (shift: number) =>
    times(12, (n) => segment(26, 30, n * 30 + shift, n * 30 + shift + 15)).join('')
  return `<circle cx="50" cy="50" r="48" fill="${edge}"/>
<circle cx="50" cy="50" r="46.5" fill="url(#face)" stroke="#fff" stroke-opacity=".25"/>
<path d="${inserts}" fill="url(#insert)"/><path d="${dots.flat().join('')}" stroke="${insert}" stroke-width="3.6" stroke-linecap="round"/>
<path d="${ring(0)}" fill="${insert}" opacity=".95"/><path d="${ring(15)}" fill="${dark}" opacity=".75"/>
<circle cx="50" cy="50" r="30" fill="none" stroke="${edge}"/>
<circle cx="50" cy="50" r="25" fill="url(#centre)" stroke="${edge}"/>
<path d="${SPADE}" transform="translate(1 1.5)" opacity=".35"/><path d="${SPADE}" fill="${symbol}"/>
<ellipse cx="36" cy="32" rx="22" ry="15" fill="url(#gloss)"/>
<defs><radialGradient id="face" cx=".35" cy=".3" r=".8"><stop stop-color="${light}"/><stop offset=".35" stop-color="${main}"/><stop offset=".75" stop-color="${dark}"/><stop offset="1" stop-color="${edge}"/></radialGradient>
<radialGradient id="centre" cx=".35" cy=".3" r=".8"><stop stop-color="${light}"/><stop offset=".5" stop-color="${main}"/><stop offset="1" stop-color="${dark}"/></radialGradient>
<linearGradient id="insert" x2="0" y2="1"><stop stop-color="#fff"/><stop offset=".5" stop-color="${insertLight}"/><stop offset="1" stop-color="${insert}"/></linearGradient>
<radialGradient id="gloss"><stop stop-color="#fff" stop-opacity=".45"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient></defs>`
}

/** One chip upon the other, a hundred units wide. */
function draw(colour: ChipColour, count: number): string {
  const shades = CHIP_COLORS[colour]
  const [main, , dark, edge, insert] = shades
  const height = 100 * FACE_HEIGHT + THICKNESS * count
  const chips = times(count, (n) => {
    const top = (count - 1 - n) * THICKNESS
    const body = `M2 ${42 + top}v${THICKNESS}a48 40.3 0 0 0 96 0v-${THICKNESS}Z`
    return `<path d="${body}" fill="url(#edge)"/><path d="M41 ${81 + top}h18v${THICKNESS}h-18ZM9 ${64 + top}l13 10v${THICKNESS}l-13-10ZM91 ${64 + top}l-13 10v${THICKNESS}l13-10Z" fill="${insert}" opacity=".85"/>
<path d="M2 ${42 + top + THICKNESS}a48 40.3 0 0 0 96 0" fill="none" stroke="#000" stroke-opacity=".45" stroke-width="1.5"/>
<g transform="translate(0 ${top}) scale(1 ${FACE_HEIGHT})">${drawFace(shades, n === count - 1)}</g>`
  })
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 ${height}"><defs><linearGradient id="edge"><stop stop-color="${edge}"/><stop offset=".3" stop-color="${main}"/><stop offset=".6" stop-color="${dark}"/><stop offset="1" stop-color="${edge}"/></linearGradient></defs>${chips.join('')}</svg>`
}

const pictures = new Map<string, string>()

/** The address of a stack's picture, drawn once: forty chips appear ten times as fast as with their parts in the page. */
export function stackPicture(colour: ChipColour, count: number): string {
  const key = `${colour}${count}`
  const address = pictures.get(key) ?? `data:image/svg+xml,${encodeURIComponent(draw(colour, count))}`
  pictures.set(key, address)
  return address
}

/** How high the picture of a stack is, when it is one wide. */
export const stackHeight = (count: number) => FACE_HEIGHT + (THICKNESS * count) / 100
