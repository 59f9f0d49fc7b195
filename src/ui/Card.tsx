import type { CSSProperties, ReactNode } from 'react'
import classes from './Card.module.css'
import { PressArea, type Pressable } from './PressArea.tsx'
import { SectionHeading, type SectionHeadingProps } from './SectionHeading.tsx'

interface CardProps extends Pressable, Partial<Pick<SectionHeadingProps, 'title' | 'caption' | 'level'>> {
  /** Beside the title: a badge or buttons. */
  actions?: ReactNode
  /** Colours the edge of what wants attention. */
  tone?: 'live' | 'accent' | 'warning' | 'danger'
  children?: ReactNode
}

/**
 * A surface for things that belong together. With `to` or `onClick` the whole card is pressed; buttons inside it
 * keep working.
 *
 *     <Card title="Касса" caption="Сегодня" actions={<Button>Открыть</Button>}>…</Card>
 *     <Card title={club.name} to={`/club/${club.id}`} />
 *
 * Several side by side stand in a `CardGrid`.
 */
export function Card(props: CardProps) {
  const { title, caption, level = 3, actions, tone, children, ...press } = props
  const isPressable = Boolean(press.to || press.onClick)
  return (
    <article
      className={classes.card}
      data-tone={tone}
      data-pressable={isPressable || undefined}
      data-selected={press.isSelected || undefined}
    >
      {title && (
        <SectionHeading level={level} title={<PressArea {...press}>{title}</PressArea>} caption={caption}>
          {actions}
        </SectionHeading>
      )}
      {children}
    </article>
  )
}

/** Cards side by side, as many as there is room for; `least` is how narrow one may become. */
export const CardGrid = ({ least = '20rem', children }: { least?: string; children: ReactNode }) => (
  <div className={classes.grid} style={{ '--least': least } as CSSProperties}>
    {children}
  </div>
)
