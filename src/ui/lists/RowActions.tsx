import { ActionIcon, Menu } from '@mantine/core'
import type { LucideIcon } from 'lucide-react'
import { useScreen } from '../theme/use-screen.ts'
import { RowMenu } from './RowMenu.tsx'

interface RowAction {
  label: string
  icon: LucideIcon
  run: () => unknown
  isDisabled?: boolean
  /** It was pressed, and what comes of it is on its way. */
  isBusy?: boolean
}

interface RowActionsProps {
  /** Whom or what they concern, for screen readers. */
  of: string
  /** Those that don't apply may be `false`. */
  actions: readonly (RowAction | false)[]
}

/** What can be done to one row or card: icons side by side, on a phone a `RowMenu`. */
export function RowActions({ of, actions }: RowActionsProps) {
  const isPhone = useScreen('phone')
  const offered = actions.filter((action) => action !== false)
  if (isPhone)
    return (
      <RowMenu name={of} isBusy={offered.some(({ isBusy }) => isBusy)}>
        {offered.map(({ label, icon: Icon, run, isDisabled }) => (
          <Menu.Item key={label} leftSection={<Icon size={18} />} disabled={isDisabled} onClick={run}>
            {label}
          </Menu.Item>
        ))}
      </RowMenu>
    )
  return offered.map(({ label, icon: Icon, run, isDisabled, isBusy }) => (
    <ActionIcon
      key={label}
      title={label}
      aria-label={`${label}: ${of}`}
      disabled={isDisabled}
      loading={isBusy}
      onClick={run}
    >
      <Icon size={18} />
    </ActionIcon>
  ))
}
