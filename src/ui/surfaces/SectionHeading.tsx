import type { ReactNode } from 'react'
import classes from './SectionHeading.module.css'

export interface SectionHeadingProps {
  title: ReactNode
  /** For the `aria-describedby` of buttons whose own words are the same in every section. */
  titleId?: string
  /** One quiet line below the title. */
  caption?: ReactNode
  /** 1 is the title of a page; a card's is 3. */
  level?: 1 | 2 | 3 | 4
  /** Badges, buttons and whatever else concerns the whole section. On a phone they get a line of their own. */
  children?: ReactNode
}

/**
 * The title of a page or section, with what can be done to all of it.
 *
 *     <SectionHeading level={1} title="Участники" caption="124 игрока">
 *       <Button>Добавить</Button>
 *     </SectionHeading>
 */
export function SectionHeading({ title, titleId, caption, level = 2, children }: SectionHeadingProps) {
  const Title = `h${level}` as const
  return (
    <header className={classes.heading} data-level={level}>
      <div>
        <Title id={titleId}>{title}</Title>
        {caption && <div className={classes.caption}>{caption}</div>}
      </div>
      {children && <div className={classes.tools}>{children}</div>}
    </header>
  )
}
