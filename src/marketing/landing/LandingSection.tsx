import { Badge } from '@mantine/core'
import type { CSSProperties, ReactNode } from 'react'
import { RevealOnScroll } from '@/ui/scrolling/RevealOnScroll.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import classes from './LandingSection.module.css'
import type { Tone } from './texts.ts'

interface LandingSectionProps {
  title: string
  /** The kind of thing that it is, in one word. */
  tag?: string
  tone?: Tone
  /** Seconds. */
  delay: number
  /** At the right of the title. */
  link?: ReactNode
  /** What it is about, in a sentence or two. */
  text?: ReactNode
  children?: ReactNode
}

/** One thing that the platform does. */
export const LandingSection = (props: LandingSectionProps) => {
  const { title, tag, tone = 'accent', delay, link, text, children } = props
  const bar = { '--tone': `var(--mantine-color-${tone}-5)` } as CSSProperties
  return (
    <RevealOnScroll delay={delay}>
      <Card
        level={2}
        title={title}
        leading={<span className={classes.bar} style={bar} />}
        actions={tag ? <Badge color={tone}>{tag}</Badge> : link}
      >
        {text && <p className={classes.text}>{text}</p>}
        {children}
      </Card>
    </RevealOnScroll>
  )
}
