import { createLogger } from '@/core/logger.ts'

const log = createLogger('ResultCard')

/** Twice as sharp as on the page, on every device. */
const PIXEL_RATIO = 2
const NOTHING = 'data:image/gif;base64,R0lGODlhAQABAAAAACw='

/** Photographs an element as it stands, with its fonts and pictures; null when the browser can't. */
export async function takePicture(element: HTMLElement): Promise<Blob | null> {
  try {
    const { getFontEmbedCSS, toBlob } = await import('html-to-image')
    await Promise.all(
      [...element.querySelectorAll('img')].map((image) => image.decode().catch(() => undefined)),
    )
    const options = {
      pixelRatio: PIXEL_RATIO,
      imagePlaceholder: NOTHING,
      fontEmbedCSS: await getFontEmbedCSS(element, { preferredFontFormat: 'woff2' }),
    }
    // Safari draws pictures and fonts only from the second time on.
    if (/^((?!chrome|android).)*safari/i.test(navigator.userAgent)) await toBlob(element, options)
    return await toBlob(element, options)
  } catch (error) {
    log.error('Error generating card:', error)
    return null
  }
}
