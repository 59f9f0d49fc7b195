import type { ReactNode } from 'react'
import classes from './Card.module.css'
import { PressArea, type Pressable } from './PressArea.tsx'
import { SectionHeading, type SectionHeadingProps } from './SectionHeading.tsx'

interface CardProps
  extends Pressable,
    Partial<Pick<SectionHeadingProps, 'title' | 'titleId' | 'caption' | 'level'>> {
  /** A quiet line over the title: whose it is. */
  above?: ReactNode
  /** Before the title: a logo or a portrait. */
  leading?: ReactNode
  /** Beside the title: a badge or buttons. */
  actions?: ReactNode
  /** Colours the edge of what wants attention. */
  tone?: 'live' | 'accent' | 'warning' | 'danger'
  /** Lies darkened behind everything. */
  picture?: string | null
  /** Pictures that fill its upper edge. */
  cover?: ReactNode
  /** Buttons at the lower edge, in line with those of the cards beside it. */
  footer?: ReactNode
  children?: ReactNode
}

const VEIL = 'linear-gradient(rgb(20 20 20 / 72%), rgb(20 20 20 / 88%))'

/**
 * A surface for things that belong together. With `to` or `onClick` the whole card is pressed; buttons inside it
 * keep working.
 *
 *     <Card title="Касса" caption="Сегодня" actions={<Button>Открыть</Button>}>…</Card>
 *     <Card title={club.name} to={`/club/${club.id}`} />
 *
 * A list of them is a `CardGrid`; a few different ones stand side by side in `<SimpleGrid minColWidth="18rem">`.
 */
export function Card(props: CardProps) {
  const {
    title,
    titleId,
    caption,
    level = 3,
    above,
    leading,
    actions,
    tone,
    picture,
    cover,
    footer,
    children,
    ...press
  } = props
  const isPressable = Boolean(press.to || press.onClick)
  return (
    <article
      className={classes.card}
      aria-label={typeof title === 'string' ? title : undefined}
      data-tone={tone}
      data-pressable={isPressable || undefined}
      data-selected={press.isSelected || undefined}
    >
      {picture && (
        <span className={classes.picture} aria-hidden>
          <i style={{ backgroundImage: `${VEIL}, url(${JSON.stringify(picture)})` }} />
        </span>
      )}
      {cover && <div className={classes.cover}>{cover}</div>}
      {above && <div className={classes.above}>{above}</div>}
      {title && (
        <div className={classes.head}>
          {leading}
          <SectionHeading level={level} title={<PressArea {...press}>{title}</PressArea>} caption={caption}>
            {actions}
          </SectionHeading>
        </div>
      )}
      {children}
      {footer && <footer className={classes.footer}>{footer}</footer>}
    </article>
  )
}
