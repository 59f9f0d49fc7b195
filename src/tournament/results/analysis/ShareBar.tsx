import { Group, Progress, Text } from '@mantine/core'

interface ShareBarProps {
  label: string
  /** From 0 to 1. */
  share: number
  /** What stands beside it instead of per cent. */
  value?: string
  color?: string
}

/** A share in figures and as a bar. */
export const ShareBar = ({ label, share, value, color }: ShareBarProps) => (
  <div>
    <Group justify="space-between">
      <Text>{label}</Text>
      <Text fw={700}>{value ?? `${Math.round(100 * share)}%`}</Text>
    </Group>
    <Progress value={100 * share} color={color} aria-label={label} />
  </div>
)
