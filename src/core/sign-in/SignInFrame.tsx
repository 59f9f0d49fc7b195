/*
 * Lays out a sign-in page as the brand, a first-level heading with its caption and the page's own
 * content; `data-low` marks sites that are not a club's.
 */
import type { ReactNode } from 'react'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { SiteBrand } from '../shell/SiteBrand.tsx'
import { useSite } from '../site/site.ts'
import classes from './SignInFrame.module.css'

interface SignInFrameProps {
  title: string
  text: ReactNode
  /**
   * `VkCallbackPage` shows a failure with the title and text alone.
   */
  children?: ReactNode
}

/** One calm column under the brand. */
export const SignInFrame = ({ title, text, children }: SignInFrameProps) => (
  <div className={classes.page} data-low={!useSite().isClubSite || undefined}>
    <SiteBrand />
    <main className={classes.form}>
      <SectionHeading level={1} title={title} caption={text} />
      {children}
    </main>
  </div>
)
