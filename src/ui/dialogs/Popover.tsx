import { Popover as KitPopover, type PopoverProps } from '@mantine/core'
import { useLayer } from './use-layer.ts'

type OwnProps = PopoverProps & Required<Pick<PopoverProps, 'opened' | 'onChange'>>

/** The kit's popover, closed by Back as well. What opens it does so by itself. */
export function Popover(props: OwnProps) {
  useLayer(props.opened, () => props.onChange(false))
  return <KitPopover {...props} />
}

Popover.Target = KitPopover.Target
Popover.Dropdown = KitPopover.Dropdown
