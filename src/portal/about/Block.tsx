import { Badge } from '@mantine/core'
import type { ReactNode } from 'react'
import { RevealOnScroll } from '@/ui/scrolling/RevealOnScroll.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import classes from './AboutPage.module.css'

interface BlockProps {
  title?: string
  caption?: string
  /** What kind of part it is, in a word or two. */
  badge?: string
  children: ReactNode
}

/** One part of the page. */
export const Block = ({ title, caption, badge, children }: BlockProps) => (
  <RevealOnScroll className={classes.block}>
    {title && (
      <SectionHeading title={title} caption={caption}>
        {badge && <Badge variant="default">{badge}</Badge>}
      </SectionHeading>
    )}
    {children}
  </RevealOnScroll>
)
