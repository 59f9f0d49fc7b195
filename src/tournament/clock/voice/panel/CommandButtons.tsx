/*
 * Draws a button for every command in COMMAND_GROUPS, one fieldset to a group. A tap passes on the
 * phrase, and the one equal to FINAL_PHRASE stands out in the danger colour.
 */
import { Button } from '@mantine/core'
import { COMMAND_GROUPS, FINAL_PHRASE } from '../commands.ts'
import classes from './CommandButtons.module.css'

interface CommandButtonsProps {
  disabled: boolean
  /**
   * Gets the phrase and not the label: «Пауза» gives «поставить турнир на паузу».
   */
  onCommand: (phrase: string) => void
}

/** The usual commands for those who would rather tap. */
export const CommandButtons = ({ disabled, onCommand }: CommandButtonsProps) => (
  <div className={classes.groups}>
    {COMMAND_GROUPS.map(({ name, commands }) => (
      <fieldset key={name} className={classes.group}>
        <legend>{name}</legend>
        {commands.map(([label, phrase]) => (
          <Button
            key={phrase}
            variant={phrase === FINAL_PHRASE ? 'light' : 'default'}
            color={phrase === FINAL_PHRASE ? 'danger' : undefined}
            disabled={disabled}
            onClick={() => onCommand(phrase)}
          >
            {label}
          </Button>
        ))}
      </fieldset>
    ))}
  </div>
)
