import type { CSSProperties, ReactNode, Ref } from 'react'
import { Stretches } from '../lists/Stretches.tsx'
import classes from './CardGrid.module.css'
import entrance from './entrance.module.css'

interface CardGridProps<T> {
  items: readonly T[]
  /** Below it a card takes the next line. */
  minWidth?: string
  gap?: 'md' | 'lg' | 'xl'
  /** Those that have gone and keep their places for a while: with `ref` they come from `useStayingPut`. */
  left?: ReadonlySet<string>
  ref?: Ref<HTMLDivElement>
  /** Draws a `Card`, or a component around one. */
  children: (item: T) => ReactNode
}

/** Twelve divide into one, two, three and four columns. */
const STRETCH = 12
const SHARE_OF_HEIGHT = 100

/**
 * Cards side by side, as many as there is room for; hundreds of them scroll smoothly.
 *
 *     <CardGrid items={tournaments}>{(tournament) => <TournamentCard tournament={tournament} />}</CardGrid>
 */
export const CardGrid = <T extends { id: string }>(props: CardGridProps<T>) => {
  const { items, minWidth = '18rem', gap = 'md', left, ref, children } = props
  const style = { '--min-width': minWidth, '--gap': `var(--spacing-${gap})` } as CSSProperties
  return (
    <div ref={ref} className={classes.grid} style={style}>
      <Stretches rows={items} length={STRETCH} rowHeight={SHARE_OF_HEIGHT}>
        {(item) => (
          <li
            key={item.id}
            className={entrance.one}
            data-left={left?.has(item.id) || undefined}
            inert={left?.has(item.id)}
          >
            {children(item)}
          </li>
        )}
      </Stretches>
    </div>
  )
}
