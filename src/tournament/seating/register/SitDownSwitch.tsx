import { Switch } from '@mantine/core'
import type { EntryPanel } from '../use-entry-panel.tsx'

/** Offered where people are entered while the others play. */
export const SitDownSwitch = ({ panel }: { panel: EntryPanel }) =>
  panel.takesLatecomers && (
    <Switch
      mb="md"
      label="Сразу за стол"
      description="Место выпадет по жребию"
      checked={panel.sitsDown}
      onChange={({ currentTarget }) => panel.setSitsDown(currentTarget.checked)}
    />
  )
