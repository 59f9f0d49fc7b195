import { UnstyledButton } from '@mantine/core'
import { useState } from 'react'
import classes from './Slogan.module.css'

const DEFAULT_SLOGAN = 'Престижные турниры. Высокие стандарты.'

interface SloganProps {
  text?: string
  onChange?: (text: string) => void
}

/** A click turns the slogan into a field; Enter or leaving it keeps what was typed. */
export function Slogan({ text: own, onChange }: SloganProps) {
  const text = own || DEFAULT_SLOGAN
  const [isEditing, setIsEditing] = useState(false)
  if (!onChange) return <p className={classes.slogan}>{text}</p>
  if (!isEditing) {
    return (
      <UnstyledButton className={classes.slogan} title="Изменить" onClick={() => setIsEditing(true)}>
        {text}
      </UnstyledButton>
    )
  }
  return (
    <input
      className={classes.slogan}
      aria-label="Слоган"
      defaultValue={text}
      // biome-ignore lint/a11y/noAutofocus: the field takes the place of what was clicked
      autoFocus
      onKeyDown={(event) => event.key === 'Enter' && event.currentTarget.blur()}
      onBlur={(event) => {
        onChange(event.currentTarget.value)
        setIsEditing(false)
      }}
    />
  )
}
