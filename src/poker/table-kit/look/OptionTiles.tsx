/*
 * Renders a labelled group of buttons, one per option, with the caller drawing each picture
 * through a render function. It keeps no choice of its own: a click reports the id, and the mark
 * moves only when the caller passes a new selected id.
 */
import { UnstyledButton } from '@mantine/core'
import { Check } from 'lucide-react'
import type { ReactNode } from 'react'
import classes from './Look.module.css'

interface OptionTilesProps<Option> {
  label: string
  options: readonly Option[]
  /**
   * Compared with the option ids; an id that matches none leaves all tiles unpressed.
   */
  selected: string
  /**
   * Also called when the tile already selected is clicked.
   */
  onChange: (id: string) => void
  columns: number
  /** What the choice looks like. */
  children: (option: Option) => ReactNode
}

/** Looks to choose from, each shown as it will be. */
export function OptionTiles<Option extends { id: string; name: string; description?: string }>(
  props: OptionTilesProps<Option>,
) {
  const { label, options, selected, onChange, columns, children } = props
  return (
    <fieldset
      className={classes.tiles}
      style={{ '--columns': columns } as React.CSSProperties}
      aria-label={label}
    >
      {options.map((option) => (
        <UnstyledButton
          key={option.id}
          aria-pressed={option.id === selected}
          onClick={() => onChange(option.id)}
        >
          {children(option)}
          <span className={classes.name}>
            {option.name}
            {option.id === selected && <Check size={14} aria-hidden />}
          </span>
          {option.description && <small>{option.description}</small>}
        </UnstyledButton>
      ))}
    </fieldset>
  )
}
