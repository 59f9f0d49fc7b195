/*
 * Keeps one open state, the caller's or its own, which the menu and its layer both close.
 */
import { Menu as KitMenu, type MenuProps } from '@mantine/core'
import { useUncontrolled } from '@mantine/hooks'
import { useLayer } from './use-layer.ts'

/** The kit's menu, closed by Back as well. */
export function Menu({ opened, onChange, ...props }: MenuProps) {
  const [isOpen, setIsOpen] = useUncontrolled({ value: opened, finalValue: false, onChange })
  useLayer(isOpen, () => setIsOpen(false))
  return <KitMenu {...props} opened={isOpen} onChange={setIsOpen} />
}

// The wrapper is a new function, so the kit's parts must be attached again.
Menu.Target = KitMenu.Target
Menu.Dropdown = KitMenu.Dropdown
Menu.Label = KitMenu.Label
Menu.Item = KitMenu.Item
