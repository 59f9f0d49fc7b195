/** What drawing on a canvas needs again and again. Lengths are those of the drawing, however sharp it is. */
export interface Pen {
  box(
    x: number,
    y: number,
    width: number,
    height: number,
    radius: number,
    fill: string | CanvasGradient,
  ): void
  /** One line, shortened to the width. Its middle stands at `y`. */
  text(text: string, x: number, y: number, style: TextStyle): void
  /** How wide a text is, at most `width`. */
  measure(text: string, style: TextStyle): number
  /** Lines of a drawing in a square of 24. */
  icon(path: string, x: number, y: number, size: number, color: string): void
  /** Fills the square, cut at its edges. */
  picture(image: HTMLImageElement, x: number, y: number, size: number, radius: number): void
}

interface TextStyle {
  size: number
  color: string
  isBold?: boolean
  width?: number
  align?: CanvasTextAlign
}

const FAMILY = '"Roboto Condensed"'
const fontOf = ({ size, isBold }: TextStyle) => `${isBold ? 700 : 400} ${size}px ${FAMILY}, sans-serif`

/** A canvas uses a font only when the page has it already; a page fetches it for the letters that it shows. */
export const loadFonts = (letters: string) =>
  Promise.all([400, 700].map((weight) => document.fonts.load(`${weight} 16px ${FAMILY}`, letters)))

export function createPen(canvas: CanvasRenderingContext2D): Pen {
  const shorten = (text: string, style: TextStyle): string => {
    canvas.font = fontOf(style)
    const { width = Number.POSITIVE_INFINITY } = style
    if (canvas.measureText(text).width <= width) return text
    const letters = [...text]
    while (letters.length && canvas.measureText(`${letters.join('')}…`).width > width) letters.pop()
    return `${letters.join('').trimEnd()}…`
  }
  const outline = (x: number, y: number, width: number, height: number, radius: number) => {
    canvas.beginPath()
    canvas.roundRect(x, y, width, height, radius)
  }
  return {
    box(x, y, width, height, radius, fill) {
      outline(x, y, width, height, radius)
      canvas.fillStyle = fill
      canvas.fill()
    },
    text(text, x, y, style) {
      const shown = shorten(text, style)
      canvas.textAlign = style.align ?? 'left'
      canvas.textBaseline = 'middle'
      canvas.fillStyle = style.color
      canvas.fillText(shown, x, y)
    },
    measure: (text, style) => canvas.measureText(shorten(text, style)).width,
    icon(path, x, y, size, color) {
      canvas.save()
      canvas.translate(x, y)
      canvas.scale(size / 24, size / 24)
      canvas.strokeStyle = color
      canvas.lineWidth = 2
      canvas.lineJoin = 'round'
      canvas.lineCap = 'round'
      canvas.stroke(new Path2D(path))
      canvas.restore()
    },
    picture(image, x, y, size, radius) {
      const side = Math.min(image.naturalWidth, image.naturalHeight)
      const left = (image.naturalWidth - side) / 2
      const top = (image.naturalHeight - side) / 2
      canvas.save()
      outline(x, y, size, size, radius)
      canvas.clip()
      canvas.drawImage(image, left, top, side, side, x, y, size, size)
      canvas.restore()
    },
  }
}
