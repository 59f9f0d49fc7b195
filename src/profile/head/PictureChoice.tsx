/*
 * Offers pictures in a grid of toggle buttons, for ids of either strings or numbers. The parent
 * holds the choice: a click reports the id, and the tick follows `value`.
 */
import { UnstyledButton } from '@mantine/core'
import { Check } from 'lucide-react'
import classes from './PictureChoice.module.css'

/**
 * `Id` is carried from the pictures to `value` and `onChange`, so a caller with a narrow union of
 * ids gets that union back instead of a plain string.
 */
interface Picture<Id> {
  id: Id
  name: string
  picture: string
  /**
   * Shown only along with `withTexts`; a picture without one then has just its name.
   */
  description?: string
}

interface PictureChoiceProps<Id> {
  label: string
  pictures: readonly Picture<Id>[]
  value: Id
  onChange: (id: Id) => void
  /**
   * Goes straight into the grid's style: 4 becomes `repeat(4, 1fr)`, four columns of equal width.
   */
  columns: number
  isRound?: boolean
  /** Each with its name and what it shows. */
  withTexts?: boolean
}

/** One of several pictures that come with the application. */
export const PictureChoice = <Id extends string | number>(props: PictureChoiceProps<Id>) => (
  <fieldset
    className={classes.choice}
    aria-label={props.label}
    style={{ gridTemplateColumns: `repeat(${props.columns}, 1fr)` }}
  >
    {props.pictures.map(({ id, name, description, picture }) => (
      <UnstyledButton
        key={id}
        className={classes.option}
        aria-pressed={id === props.value}
        aria-label={name}
        onClick={() => props.onChange(id)}
      >
        <img src={picture} alt="" loading="lazy" data-round={props.isRound || undefined} />
        {id === props.value && <Check className={classes.tick} size={20} aria-hidden />}
        {props.withTexts && (
          <span>
            <b>{name}</b>
            <small>{description}</small>
          </span>
        )}
      </UnstyledButton>
    ))}
  </fieldset>
)
