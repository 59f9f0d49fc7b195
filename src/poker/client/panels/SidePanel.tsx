/*
 * Provides the drawer at the right edge and the building blocks for its content: foldable sections
 * with a fixed footer, and rows for single settings. The caller owns whether the drawer is open
 * and must react to `onClose`. Which sections are unfolded is left to the accordion once it is
 * mounted.
 */
import { Accordion, Drawer, Switch } from '@mantine/core'
import type { ReactNode } from 'react'
import { useLayer } from '@/ui/dialogs/use-layer.ts'
import classes from './SidePanel.module.css'

export interface Section {
  /**
   * Serves as the React key and as the accordion's value, so titles must differ within a panel.
   */
  title: string
  icon: ReactNode
  /**
   * Only the state at mounting, as it feeds `defaultValue`: changing it later neither folds nor
   * unfolds the section. Several may start open, and with none marked all start folded.
   */
  isOpen?: boolean
  content: ReactNode
}

interface SidePanelProps {
  isOpen: boolean
  onClose: () => void
  title: string
  icon: ReactNode
  /** Built afresh at each opening. */
  children: ReactNode
}

/** Beside the table, which goes on; on a phone over it. */
export function SidePanel({ isOpen, onClose, title, icon, children }: SidePanelProps) {
  // Called while closed as well, because a hook can't be conditional; `isOpen` tells it which
  // state applies.
  useLayer(isOpen, onClose)
  return (
    <Drawer
      opened={isOpen}
      onClose={onClose}
      position="right"
      size="25rem"
      title={
        <span className={classes.title}>
          {icon}
          {title}
        </span>
      }
      classNames={{ content: classes.content, header: classes.header, body: classes.body }}
    >
      {children}
    </Drawer>
  )
}

/** What can be folded away, above buttons that stay in reach. */
export const PanelSections = ({ sections, footer }: { sections: readonly Section[]; footer: ReactNode }) => (
  <>
    <Accordion
      className={classes.sections}
      multiple
      defaultValue={sections.filter(({ isOpen }) => isOpen).map(({ title }) => title)}
      transitionDuration={200}
    >
      {sections.map(({ title, icon, content }) => (
        <Accordion.Item key={title} value={title}>
          <Accordion.Control icon={icon}>{title}</Accordion.Control>
          <Accordion.Panel>
            <div className={classes.rows}>{content}</div>
          </Accordion.Panel>
        </Accordion.Item>
      ))}
    </Accordion>
    <footer className={classes.footer}>{footer}</footer>
  </>
)

interface SettingRowProps {
  label: string
  description?: string
  /** Stands at the right. */
  children: ReactNode
}

/**
 * Places the control given as `children` beside its label. An absent or empty description leaves
 * out the small line.
 */
export const SettingRow = ({ label, description, children }: SettingRowProps) => (
  <div className={classes.row}>
    <span>
      {label}
      {description && <small>{description}</small>}
    </span>
    {children}
  </div>
)

interface SwitchRowProps {
  label: string
  description?: string
  checked: boolean
  disabled?: boolean
  /**
   * Gets the new state rather than the event. `SwitchRow` takes this prop out before spreading the
   * others, so that it can translate the event first.
   */
  onChange: (isOn: boolean) => void
}

/** A switch whose label can be pressed, too. */
export const SwitchRow = ({ onChange, ...props }: SwitchRowProps) => (
  <Switch
    {...props}
    labelPosition="left"
    classNames={{ body: classes.switch, labelWrapper: classes.words }}
    onChange={(event) => onChange(event.currentTarget.checked)}
  />
)
