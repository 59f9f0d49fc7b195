import { luminance } from '@mantine/core'
import { type CSSProperties, useEffect, useState } from 'react'
import { type DesktopLook, isGradient } from '@/club/desktop-look.ts'

/** Quiet words can be read on a ground up to this brightness, also in the sidebar. */
const MOST = 0.03
const GAMMA = 2.2

const WIDTH = 16
const HEIGHT = 9

/** The brightest colour of something, seen on a drawing of a few dots. */
function brightestOf(draw: (canvas: CanvasRenderingContext2D) => void): string {
  const canvas = document.createElement('canvas').getContext('2d')
  if (!canvas) return '#fff'
  draw(canvas)
  const { data } = canvas.getImageData(0, 0, WIDTH, HEIGHT)
  const colours = Array.from(
    { length: WIDTH * HEIGHT },
    (_, dot) => `rgb(${data.slice(4 * dot, 4 * dot + 3).join(',')})`,
  )
  return colours.reduce((one, other) => (luminance(other) > luminance(one) ? other : one))
}

/** Each of its words is tried as a colour; those that are none change nothing. */
const brightestOfGradient = (gradient: string) =>
  brightestOf((canvas) => {
    const words = gradient.slice(gradient.indexOf('(')).match(/#\w+|[a-z]+(\([^()]*\))?/gi) ?? []
    words.forEach((word, index) => {
      canvas.fillStyle = '#000'
      canvas.fillStyle = word
      canvas.fillRect(index % WIDTH, 0, 1, HEIGHT)
    })
  })

async function brightestOfPicture(address: string): Promise<string> {
  const picture = new Image()
  // The pixels of other hosts can be read only with their consent.
  picture.crossOrigin = 'anonymous'
  picture.src = address
  await picture.decode()
  return brightestOf((canvas) => canvas.drawImage(picture, 0, 0, WIDTH, HEIGHT))
}

/** Darkened just as far as text on it needs. Cards take the tint of one that is dark enough by itself. */
function readable(ground: string, brightest: string): CSSProperties {
  const shade = Math.round(100 * (1 - (MOST / luminance(brightest)) ** (1 / GAMMA)))
  if (shade <= 0) return { background: ground, '--tint': brightest } as CSSProperties
  const veil = `rgb(0 0 0 / ${shade}%)`
  return { background: `linear-gradient(${veil}, ${veil}) fixed, ${ground}` }
}

/** What a club's page lies on: the gradient or picture that its staff have chosen, or nothing of its own. */
export function usePageGround({
  bgStyle,
  bgGradient,
  heroBannerUrl,
}: DesktopLook): CSSProperties | undefined {
  const picture = bgStyle === 'image' ? heroBannerUrl : undefined
  const [measured, setMeasured] = useState<{ picture: string; brightest: string }>()
  useEffect(() => {
    if (!picture) return
    const keep = (brightest: string) => setMeasured({ picture, brightest })
    brightestOfPicture(picture).then(keep, () => keep('#fff'))
  }, [picture])
  if (bgStyle === 'gradient' && isGradient(bgGradient))
    return readable(`${bgGradient} fixed`, brightestOfGradient(bgGradient))
  if (picture && measured?.picture === picture)
    return readable(`url(${JSON.stringify(picture)}) center / cover fixed`, measured.brightest)
  return undefined
}
