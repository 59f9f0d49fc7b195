import type { LucideIcon } from 'lucide-react'
import type { CSSProperties, ReactNode } from 'react'
import { PictureViewer } from '@/ui/pictures/PictureViewer.tsx'
import { useOpenPicture } from '@/ui/pictures/pictures.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import classes from './Screenshots.module.css'
import type { ScreenshotName } from './screenshots.ts'
import { findScreenshot, ZoomableScreenshot } from './ZoomableScreenshot.tsx'

export interface Screenshot {
  name: ScreenshotName
  alt: string
  badge?: ReactNode
  /** Before the badge's words. */
  icon?: LucideIcon
  /** A colour of its own for the frame. */
  frame?: string
}

interface ScreenshotsProps {
  pictures: readonly Screenshot[]
  /** Tells them from the others of the page. */
  set: string
  /** On wide pages: all in one line, if nothing else is said. */
  columns?: number
  /** Screens of phones, also on wide pages. */
  hasPhones?: boolean
  className?: string
  /** The second one lies small over the corner of the first. */
  isStacked?: boolean
  /** Beside the last picture. */
  children?: ReactNode
}

/** Pictures of the product side by side. Enlarged, they are turned like pages. */
export function Screenshots(props: ScreenshotsProps) {
  const { pictures, set, columns = pictures.length, hasPhones, isStacked, className = '', children } = props
  // On a phone the picture of a wide screen couldn't be read.
  const prefersPhone = useScreen('phone') || Boolean(hasPhones)
  const found = pictures.map((picture) => ({ ...picture, ...findScreenshot(picture.name, prefersPhone) }))
  const viewer = useOpenPicture(set)
  return (
    <>
      <ul
        className={`${classes.screenshots} ${className}`}
        data-phones={hasPhones}
        data-stacked={isStacked}
        style={{ '--columns': columns } as CSSProperties}
      >
        {found.map(({ src, screen, alt, icon: Icon, badge, frame }, index) => (
          <li key={alt} style={frame ? ({ '--frame': frame } as CSSProperties) : undefined}>
            <ZoomableScreenshot src={src} screen={screen} alt={alt} onOpen={() => viewer.open(index)}>
              {badge && (
                <span className={classes.badge}>
                  {Icon && <Icon size={16} aria-hidden />}
                  {badge}
                </span>
              )}
            </ZoomableScreenshot>
          </li>
        ))}
        {children && <li className={classes.rest}>{children}</li>}
      </ul>
      <PictureViewer
        pictures={found.map(({ src, alt }) => ({ id: alt, url: src, title: alt }))}
        {...viewer}
      />
    </>
  )
}
