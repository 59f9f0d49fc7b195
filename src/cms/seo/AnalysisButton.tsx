/*
 * Starts an analysis and shows that it runs: while busy, a loader replaces the icon, `busyLabel`
 * replaces the label, and the button can't be pressed again.
 */
import { Button, Loader } from '@mantine/core'
import { Sparkles } from 'lucide-react'

interface AnalysisButtonProps {
  label: string
  busyLabel: string
  isBusy: boolean
  isMain?: boolean
  /**
   * Disables the button without the look of being busy.
   */
  isBlocked?: boolean
  onClick: () => void
}

export const AnalysisButton = (props: AnalysisButtonProps) => (
  <Button
    variant={props.isMain ? undefined : 'default'}
    leftSection={props.isBusy ? <Loader size="xs" color="gray" /> : <Sparkles size={18} />}
    disabled={props.isBusy || props.isBlocked}
    onClick={props.onClick}
  >
    {props.isBusy ? props.busyLabel : props.label}
  </Button>
)
