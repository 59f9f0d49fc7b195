import { Button, Loader } from '@mantine/core'
import type { LucideIcon } from 'lucide-react'

interface BusyButtonProps {
  icon: LucideIcon
  label: string
  /** What it says while it waits. */
  busyLabel: string
  isBusy: boolean
  isMain?: boolean
  isBlocked?: boolean
  onClick: () => void
}

/** Begins what takes a while, and says so meanwhile. */
export const BusyButton = ({ icon: Icon, isBusy, ...props }: BusyButtonProps) => (
  <Button
    variant={props.isMain ? undefined : 'default'}
    leftSection={isBusy ? <Loader size="xs" color="gray" /> : <Icon size={18} aria-hidden />}
    disabled={isBusy || props.isBlocked}
    onClick={props.onClick}
  >
    {isBusy ? props.busyLabel : props.label}
  </Button>
)
