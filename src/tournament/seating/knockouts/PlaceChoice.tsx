/*
 * Shows the two places a leaving player could take, as of an earlier exit or as of now, and
 * reports which one is pressed. It holds no state: the marked button follows from `isEarlier`, and
 * a press only hands the new value to `onChoose`.
 */
import { Text, UnstyledButton } from '@mantine/core'
import type { Entry } from '../queries.ts'
import type { EarlierExit } from './earlier-exits.ts'
import classes from './KnockoutDialog.module.css'

interface PlaceChoiceProps {
  earlier: EarlierExit<Entry>
  leaving: Entry
  nameOf: (entry: Entry) => string
  isEarlier: boolean
  onChoose: (isEarlier: boolean) => void
}

/** Somebody was brought back, and others have gone out since he had: which place is meant? */
export function PlaceChoice({ earlier, leaving, nameOf, isEarlier, onChoose }: PlaceChoiceProps) {
  const { returned, place, placeNow } = earlier
  // `as const` keeps each pair a tuple, so that `value` stays a boolean and `label` a string when
  // the pairs are mapped.
  const choices = [
    [true, `Тогда: ${place}-е место`],
    [false, `Сейчас: ${placeNow}-е место`],
  ] as const
  return (
    <>
      <Text>
        {returned.id === leaving.id
          ? `До возвращения в игру было ${place}-е место. С тех пор выбыли другие.`
          : `${nameOf(returned)} снова в игре. Если тогда исключили не того, ${nameOf(leaving)} — на ${place}-м месте.`}
      </Text>
      <div className={classes.neighbours}>
        {choices.map(([value, label]) => (
          <UnstyledButton key={label} aria-pressed={value === isEarlier} onClick={() => onChoose(value)}>
            {label}
          </UnstyledButton>
        ))}
      </div>
    </>
  )
}
