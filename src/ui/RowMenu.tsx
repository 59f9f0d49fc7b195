import { ActionIcon, Menu } from '@mantine/core'
import { EllipsisVertical } from 'lucide-react'
import { type ReactNode, useEffect, useRef, useState } from 'react'

interface RowMenuProps {
  /** Names the row for screen readers. */
  name: string
  isDisabled?: boolean
  /** `Menu.Item`s. */
  children: ReactNode
}

const buttonProps = ({ name, isDisabled }: RowMenuProps) => ({
  'aria-label': `Действия: ${name}`,
  'aria-haspopup': 'menu' as const,
  disabled: isDisabled,
  children: <EllipsisVertical size={20} />,
})

/** What else can be done with a row. It is made when it is first opened: a hundred of them would hold up a table. */
export function RowMenu(props: RowMenuProps) {
  const [isMade, setIsMade] = useState(false)
  return isMade ? (
    <MadeMenu {...props} />
  ) : (
    <ActionIcon {...buttonProps(props)} onClick={() => setIsMade(true)} />
  )
}

function MadeMenu(props: RowMenuProps) {
  const [isOpen, setIsOpen] = useState(false)
  const button = useRef<HTMLButtonElement>(null)
  // It takes the place of the pressed button, and the focus comes back to it.
  useEffect(() => {
    button.current?.focus()
    setIsOpen(true)
  }, [])
  return (
    <Menu position="bottom-end" opened={isOpen} onChange={setIsOpen} returnFocus>
      <Menu.Target>
        <ActionIcon ref={button} {...buttonProps(props)} />
      </Menu.Target>
      <Menu.Dropdown>{props.children}</Menu.Dropdown>
    </Menu>
  )
}
