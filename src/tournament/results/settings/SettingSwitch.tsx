import { Switch } from '@mantine/core'
import type { SwitchSetting } from './fields.ts'
import type { TournamentRps } from './use-tournament-rps.ts'

interface SettingSwitchProps {
  setting: SwitchSetting
  /** For screen readers: the card around it names it for everybody else. */
  label: string
  rps: TournamentRps
}

export const SettingSwitch = ({ setting, label, rps }: SettingSwitchProps) => (
  <Switch
    aria-label={label}
    disabled={!rps.isEditable}
    checked={rps.config[setting]}
    onChange={(event) => rps.updateSetting(setting, event.currentTarget.checked)}
  />
)
