import { ActionIcon, Menu } from '@mantine/core'
import { EllipsisVertical } from 'lucide-react'
import { type ReactNode, useState } from 'react'

interface RowMenuProps {
  /** Names the row for screen readers. */
  name: string
  isDisabled?: boolean
  /** `Menu.Item`s. */
  children: ReactNode
}

/** What else can be done with a row. It is made when it is first opened: a hundred of them would hold up a table. */
export function RowMenu({ name, isDisabled, children }: RowMenuProps) {
  const [isMade, setIsMade] = useState(false)
  const button = (
    <ActionIcon
      aria-label={`Действия: ${name}`}
      aria-haspopup="menu"
      disabled={isDisabled}
      onClick={() => setIsMade(true)}
    >
      <EllipsisVertical size={20} />
    </ActionIcon>
  )
  if (!isMade) return button
  return (
    <Menu position="bottom-end" defaultOpened>
      <Menu.Target>{button}</Menu.Target>
      <Menu.Dropdown>{children}</Menu.Dropdown>
    </Menu>
  )
}
