/*
 * Offers a clan's pictures as a group of toggle buttons. The choice is held by the parent: a click
 * only reports the id through `onChange`, and the tick moves once the parent passes that id back
 * as `value`.
 */
import { UnstyledButton } from '@mantine/core'
import { Check } from 'lucide-react'
import type { FamilyPicture } from '@/core/family/family.ts'
import classes from './PictureChoice.module.css'

interface PictureChoiceProps {
  label: string
  pictures: readonly FamilyPicture[]
  /**
   * Compared with each picture's id by `===`. An id that isn't among `pictures` leaves every
   * option unpressed and without a tick.
   */
  value: number
  onChange: (id: number) => void
  /** Seals are round. */
  isRound?: boolean
  /** Each with its name and what it shows. */
  withTexts?: boolean
}

/** One of a family's emblems or seals. */
export const PictureChoice = (props: PictureChoiceProps) => (
  <fieldset className={classes.choice} aria-label={props.label} data-texts={props.withTexts || undefined}>
    {props.pictures.map(({ id, name, description, picture }) => (
      <UnstyledButton
        key={id}
        className={classes.option}
        aria-pressed={id === props.value}
        aria-label={name}
        onClick={() => props.onChange(id)}
      >
        <img src={picture} alt="" data-round={props.isRound || undefined} />
        {id === props.value && <Check className={classes.tick} size={18} aria-hidden />}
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
