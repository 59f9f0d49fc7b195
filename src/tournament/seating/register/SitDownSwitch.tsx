import { Switch, type SwitchProps } from '@mantine/core'
import type { EntryPanel } from '../use-entry-panel.tsx'

/**
 * Offered where people are entered while the others play. Off each time: whoever is entered is expected, and has chips and
 * a seat once he has come.
 */
export const SitDownSwitch = ({ panel, ...props }: { panel: EntryPanel } & SwitchProps) =>
  panel.takesLatecomers && <Switch label="Сразу за стол" description="Место выпадет по жребию" {...props} />
