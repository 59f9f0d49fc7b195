import { ActionIcon, Button } from '@mantine/core'
import { EllipsisVertical } from 'lucide-react'
import { type ReactNode, type Ref, useEffect, useRef, useState } from 'react'
import { Menu } from '../dialogs/Menu.tsx'

interface RowMenuProps {
  /** Names the row for screen readers. */
  name: string
  /** Stands on the button in place of the dots. */
  label?: string
  /** The row waits for what is chosen here. */
  isDue?: boolean
  isDisabled?: boolean
  /** What was chosen here is on its way. */
  isBusy?: boolean
  /** `Menu.Item`s. */
  children: ReactNode
}

interface MenuButtonProps extends Omit<RowMenuProps, 'children'> {
  ref?: Ref<HTMLButtonElement>
  onClick?: () => void
}

function MenuButton({ name, label, isDue, isDisabled, isBusy, ...props }: MenuButtonProps) {
  const button = { ...props, 'aria-haspopup': 'menu', disabled: isDisabled, loading: isBusy } as const
  return label ? (
    <Button
      {...button}
      mih="2.75rem"
      variant={isDue ? 'light' : 'default'}
      color={isDue ? 'warning' : undefined}
    >
      {label}
    </Button>
  ) : (
    <ActionIcon {...button} aria-label={`Действия: ${name}`}>
      <EllipsisVertical size={20} />
    </ActionIcon>
  )
}

/** What else can be done with a row. It is made when it is first opened: a hundred of them would hold up a table. */
export function RowMenu({ children, ...button }: RowMenuProps) {
  const [isMade, setIsMade] = useState(false)
  return isMade ? (
    <MadeMenu {...button}>{children}</MadeMenu>
  ) : (
    <MenuButton {...button} onClick={() => setIsMade(true)} />
  )
}

function MadeMenu({ children, ...props }: RowMenuProps) {
  const [isOpen, setIsOpen] = useState(false)
  const button = useRef<HTMLButtonElement>(null)
  const isPressed = useRef(true)
  // It takes the place of the pressed button, and the focus comes back to it; not also when a list that was hidden shows again.
  useEffect(() => {
    if (!isPressed.current) return
    isPressed.current = false
    button.current?.focus()
    setIsOpen(true)
  }, [])
  return (
    <Menu
      position={props.label ? 'bottom-start' : 'bottom-end'}
      opened={isOpen}
      onChange={setIsOpen}
      returnFocus
    >
      <Menu.Target>
        <MenuButton ref={button} {...props} />
      </Menu.Target>
      <Menu.Dropdown>{children}</Menu.Dropdown>
    </Menu>
  )
}
