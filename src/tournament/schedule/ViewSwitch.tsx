/*
 * Offers the views as icons alone, each keeping its label for screen readers.
 */
import type { LucideIcon } from 'lucide-react'
import { Choices } from '@/ui/inputs/Choices.tsx'

/**
 * `View` is inferred from the options, so `onChange` can only yield one of their values.
 */
interface ViewSwitchProps<View extends string> {
  views: readonly { value: View; label: string; icon: LucideIcon }[]
  value: View
  onChange: (view: View) => void
}

/** How a schedule is looked at, in little room. */
export const ViewSwitch = <View extends string>({ views, ...choice }: ViewSwitchProps<View>) => (
  <Choices
    label="Вид"
    options={views.map(({ value, label, icon: Icon }) => ({
      value,
      label: <Icon size={18} aria-label={label} />,
    }))}
    {...choice}
  />
)
