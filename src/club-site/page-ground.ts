import { luminance } from '@mantine/core'
import { useEffect, useState } from 'react'
import { type DesktopLook, isGradient } from '@/club/desktop-look.ts'

/** Quiet words can be read on a ground up to this brightness. */
const MOST = 0.04
const GAMMA = 2.2

const WIDTH = 16
const HEIGHT = 9

/** How bright the brightest part of something is, seen on a drawing of a few dots. */
function brightestOf(draw: (canvas: CanvasRenderingContext2D) => void): number {
  const canvas = document.createElement('canvas').getContext('2d')
  if (!canvas) return 1
  draw(canvas)
  const { data } = canvas.getImageData(0, 0, WIDTH, HEIGHT)
  let brightest = 0
  for (let dot = 0; dot < data.length; dot += 4)
    brightest = Math.max(brightest, luminance(`rgb(${data.slice(dot, dot + 3).join(',')})`))
  return brightest
}

/** Each of its words is tried as a colour; those that are none change nothing. */
const brightnessOfGradient = (gradient: string) =>
  brightestOf((canvas) => {
    const words = gradient.slice(gradient.indexOf('(')).match(/#\w+|[a-z]+(\([^()]*\))?/gi) ?? []
    words.forEach((word, index) => {
      canvas.fillStyle = '#000'
      canvas.fillStyle = word
      canvas.fillRect(index % WIDTH, 0, 1, HEIGHT)
    })
  })

async function brightnessOfPicture(address: string): Promise<number> {
  const picture = new Image()
  // The pixels of other hosts can be read only with their consent.
  picture.crossOrigin = 'anonymous'
  picture.src = address
  await picture.decode()
  return brightestOf((canvas) => canvas.drawImage(picture, 0, 0, WIDTH, HEIGHT))
}

/** Darkened just as far as text on it needs. */
function readable(ground: string, brightness: number): string {
  const shade = 1 - (MOST / brightness) ** (1 / GAMMA)
  const veil = `rgb(0 0 0 / ${Math.round(100 * shade)}%)`
  return shade > 0 ? `linear-gradient(${veil}, ${veil}) fixed, ${ground}` : ground
}

/** What a club's page lies on: the gradient or picture that its staff have chosen, or nothing of its own. */
export function usePageGround({ bgStyle, bgGradient, heroBannerUrl }: DesktopLook): string | undefined {
  const picture = bgStyle === 'image' ? heroBannerUrl : undefined
  const [measured, setMeasured] = useState<{ picture: string; brightness: number }>()
  useEffect(() => {
    if (!picture) return
    const keep = (brightness: number) => setMeasured({ picture, brightness })
    brightnessOfPicture(picture).then(keep, () => keep(1))
  }, [picture])
  if (bgStyle === 'gradient' && isGradient(bgGradient))
    return readable(`${bgGradient} fixed`, brightnessOfGradient(bgGradient))
  if (picture && measured?.picture === picture)
    return readable(`url(${JSON.stringify(picture)}) center / cover fixed`, measured.brightness)
  return undefined
}
