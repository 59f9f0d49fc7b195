import { createPen } from '@/ui/pictures/pen.ts'

/**
 * A picture of an element as it stands on the page: its boxes, its pictures, and each word where the browser has put
 * it. What else a style may say, such as lines and shadows, is left out.
 */
export async function drawElement(element: HTMLElement, scale: number): Promise<Blob> {
  await document.fonts.ready
  const { left, top, width, height } = element.getBoundingClientRect()
  const sheet = document.createElement('canvas')
  sheet.width = Math.round(width * scale)
  sheet.height = Math.round(height * scale)
  const canvas = sheet.getContext('2d')
  if (!canvas) throw new Error('no canvas')
  canvas.scale(scale, scale)
  canvas.translate(-left, -top)
  const pen = createPen(canvas)
  pen.box(left, top, width, height, 0, '#ffffff')

  const parts = document.createTreeWalker(element, NodeFilter.SHOW_ELEMENT | NodeFilter.SHOW_TEXT)
  for (let part: Node | null = element; part; part = parts.nextNode()) {
    if (part instanceof Text) writeText(canvas, part)
    else if (part instanceof HTMLImageElement) {
      await part.decode()
      const place = part.getBoundingClientRect()
      pen.picture(part, place.left, place.top, place.width, 0)
    } else if (part instanceof HTMLElement) {
      const place = part.getBoundingClientRect()
      const { backgroundColor, borderTopLeftRadius } = getComputedStyle(part)
      const radius = Number.parseFloat(borderTopLeftRadius)
      pen.box(place.left, place.top, place.width, place.height, radius, backgroundColor)
    }
  }
  return new Promise((done, fail) =>
    sheet.toBlob((picture) => (picture ? done(picture) : fail(new Error('no picture'))), 'image/png'),
  )
}

/** With its accents, and an emoji with all that it is made of. */
const SIGN = /\P{M}(?:[\p{M}\p{EMod}]|\u200d\P{M})*/gu

function writeText(canvas: CanvasRenderingContext2D, text: Text) {
  const { fontStyle, fontWeight, fontSize, fontFamily, color, textTransform } = getComputedStyle(
    text.parentElement ?? document.body,
  )
  canvas.font = `${fontStyle} ${fontWeight} ${fontSize} ${fontFamily}`
  canvas.fillStyle = color
  const range = document.createRange()
  const write = (start: number, written: string) => {
    range.setStart(text, start)
    range.setEnd(text, start + written.length)
    const [place, ...others] = range.getClientRects()
    if (!place) return
    const pieces = others.length ? [...written.matchAll(SIGN)] : []
    // A long word that goes on in the next line.
    if (pieces.length > 1) {
      for (const { 0: sign, index } of pieces) write(start + index, sign)
      return
    }
    const shown = textTransform === 'uppercase' ? written.toUpperCase() : written
    const { fontBoundingBoxAscent: above, fontBoundingBoxDescent: below } = canvas.measureText(shown)
    canvas.fillText(shown, place.left, place.top + (place.height + above - below) / 2)
  }
  for (const { 0: word, index } of text.data.matchAll(/\S+/g)) write(index, word)
}
