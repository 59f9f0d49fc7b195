import { SegmentedControl } from '@mantine/core'
import type { LucideIcon } from 'lucide-react'

interface ViewSwitchProps<View extends string> {
  views: readonly { value: View; label: string; icon: LucideIcon }[]
  value: View
  onChange: (view: View) => void
}

/** How a schedule is looked at, in little room. */
export const ViewSwitch = <View extends string>({ views, value: open, onChange }: ViewSwitchProps<View>) => (
  <SegmentedControl
    aria-label="Вид"
    value={open}
    onChange={onChange}
    data={views.map(({ value, label, icon: Icon }) => ({
      value,
      label: <Icon size={18} display="block" aria-label={label} />,
    }))}
  />
)
