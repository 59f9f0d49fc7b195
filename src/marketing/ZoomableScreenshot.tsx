import { UnstyledButton } from '@mantine/core'
import { ZoomIn } from 'lucide-react'
import type { ReactNode } from 'react'
import { MARKETING_SCREENSHOTS, SCREENS, type ScreenshotName } from './screenshots.ts'
import classes from './ZoomableScreenshot.module.css'

/** Where a screen's picture lies, and its size. */
export function findScreenshot(name: ScreenshotName, prefersPhone: boolean) {
  const kind = MARKETING_SCREENSHOTS[name]
  const isOther = kind === 'both' && prefersPhone
  return {
    src: `/assets/marketing/${name}${isOther ? '-phone' : ''}.webp`,
    screen: isOther || kind === 'phone' ? ('phone' as const) : ('wide' as const),
  }
}

interface ZoomableScreenshotProps extends ReturnType<typeof findScreenshot> {
  alt: string
  /** What lies over the picture. */
  children?: ReactNode
  onOpen: () => void
}

/** A picture of the product that a press enlarges. Of a phone's screen the tile shows the upper part. */
export const ZoomableScreenshot = ({ src, screen, alt, children, onOpen }: ZoomableScreenshotProps) => (
  <UnstyledButton className={classes.tile} data-screen={screen} onClick={onOpen}>
    <img src={src} alt={alt} {...SCREENS[screen]} loading="lazy" />
    {children}
    <span className={classes.veil} aria-hidden>
      <span>
        <ZoomIn size={18} /> Увеличить
      </span>
    </span>
  </UnstyledButton>
)
