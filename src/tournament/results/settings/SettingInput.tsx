/*
 * Draws one numeric rating setting: the field description picks the kind of input and its limits,
 * the value comes from the config with unsaved edits, and typing goes through `typedSetting` into
 * those edits.
 */
import { DecimalInput } from '@/ui/inputs/DecimalInput.tsx'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { type SettingField, typedSetting } from './fields.ts'
import type { TournamentRps } from './use-tournament-rps.ts'

/** One number of the rating settings. */
export function SettingInput({ field, rps }: { field: SettingField; rps: TournamentRps }) {
  const { key, step, ...texts } = field
  // The step doubles as the minimum, so a field without one gets neither.
  const Input = step ? DecimalInput : WholeNumberInput
  return (
    <Input
      {...texts}
      step={step}
      min={step}
      clampBehavior={texts.max ? 'blur' : 'none'}
      disabled={!rps.isEditable}
      value={rps.config[key]}
      onChange={(typed) => rps.updateSetting(key, typedSetting(key, typed))}
    />
  )
}
