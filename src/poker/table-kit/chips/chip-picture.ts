import { pause } from '@/core/pause.ts'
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
const THICKNESS = 0.13

/** The height of a stack of chips, in widths of a chip. */
export const stackHeight = (count: number) => FACE_HEIGHT + THICKNESS * count

function drawFace([main, light, dark, edge, insert, insertLight, symbol]: readonly string[]) {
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

/** A hundred units wide. */
function draw(colour: ChipColour): string {
  const shades = CHIP_COLORS[colour]
  const [main, , dark, edge, insert] = shades
  const height = 100 * stackHeight(1)
  return `<svg xmlns="http://www.w3.org/2000/svg" width="100" height="${height}" viewBox="0 0 100 ${height}">
<defs><linearGradient id="edge"><stop stop-color="${edge}"/><stop offset=".3" stop-color="${main}"/><stop offset=".6" stop-color="${dark}"/><stop offset="1" stop-color="${edge}"/></linearGradient></defs>
<path d="M2 42v13a48 40.3 0 0 0 96 0v-13Z" fill="url(#edge)"/><path d="M41 81h18v13h-18ZM9 64l13 10v13l-13-10ZM91 64l-13 10v13l13-10Z" fill="${insert}" opacity=".85"/>
<path d="M2 55a48 40.3 0 0 0 96 0" fill="none" stroke="#000" stroke-opacity=".45" stroke-width="1.5"/>
<g transform="scale(1 ${FACE_HEIGHT})">${drawFace(shades)}</g></svg>`
}

/** In pixels: no screen shows a wider chip. */
const WIDTH = 128

async function toPixels(drawing: HTMLImageElement): Promise<HTMLImageElement> {
  await drawing.decode()
  const canvas = document.createElement('canvas')
  canvas.width = WIDTH
  canvas.height = WIDTH * stackHeight(1)
  canvas.getContext('2d')?.drawImage(drawing, 0, 0, canvas.width, canvas.height)
  const content = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve))
  if (!content) return drawing
  const pixels = new Image()
  pixels.src = URL.createObjectURL(content)
  await pixels.decode()
  return pixels
}

/** Keeps the decoded pictures in memory; otherwise the browser decodes them again for each chip. */
const pictures = new Map<ChipColour, HTMLImageElement>()

/** The address of a chip's picture. The first chips are drawn by their shapes, which costs many times as much. */
export function chipPicture(colour: ChipColour): string {
  const known = pictures.get(colour)
  if (known) return known.src
  const drawing = new Image()
  drawing.src = `data:image/svg+xml,${encodeURIComponent(draw(colour))}`
  pictures.set(colour, drawing)
  toPixels(drawing).then(
    (pixels) => pictures.set(colour, pixels),
    () => {},
  )
  return drawing.src
}

/** Draws the pictures before the first bet, one after the other: a slow phone is busy when a hand begins. */
export async function prepareChips() {
  for (const colour of Object.keys(CHIP_COLORS) as ChipColour[]) {
    chipPicture(colour)
    await pause(50)
  }
}
