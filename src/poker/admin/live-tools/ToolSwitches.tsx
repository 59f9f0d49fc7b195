/*
 * Draws a row of switches from a plain list of tools and keeps no state: the caller passes in what
 * is on, and each change goes back through that tool's own callback.
 */
import { Switch } from '@mantine/core'
import type { LucideIcon } from 'lucide-react'
import type { CSSProperties, ReactNode } from 'react'
import classes from './ToolSwitches.module.css'

interface ToolSwitch {
  /**
   * Doubles as the React key, so two tools in one list must not share a label.
   */
  label: string
  icon: LucideIcon
  colour: string
  /**
   * Also sets the data-on attribute, which is left out altogether while the tool is off.
   */
  isOn: boolean
  /**
   * Gets the wanted state, not the event. The switch is controlled, so it moves once the caller
   * passes the new isOn back.
   */
  onChange: (isOn: boolean) => void
  /** Why it can't be changed now. */
  isOff?: string | false
  /** A button that belongs to it. */
  children?: ReactNode
}

/** The tools, each outlined in its colour while it is on. */
export const ToolSwitches = ({ tools }: { tools: readonly ToolSwitch[] }) => (
  <div className={classes.tools}>
    {tools.map(({ label, icon: Icon, colour, isOn, onChange, isOff, children }) => (
      <div
        key={label}
        className={classes.tool}
        data-on={isOn || undefined}
        style={{ '--tone': colour } as CSSProperties}
      >
        <Switch
          labelPosition="left"
          classNames={{ body: classes.body, labelWrapper: classes.words }}
          label={
            <>
              <Icon size={20} aria-hidden /> {label}
            </>
          }
          description={isOff}
          checked={isOn}
          disabled={Boolean(isOff)}
          onChange={({ currentTarget }) => onChange(currentTarget.checked)}
        />
        {children}
      </div>
    ))}
  </div>
)
