import { Text } from '@mantine/core'
import { describeWindows } from '../../record/entry-windows.ts'

/** Beside the levels by which it is counted. Takes no room where nothing is sold during play. */
export function SoldUntil({ tournament }: { tournament: Parameters<typeof describeWindows>[0] }) {
  const windows = describeWindows(tournament)
  return windows ? <Text c="dimmed">{windows}</Text> : null
}
