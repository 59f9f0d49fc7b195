import { Text } from '@mantine/core'
import { useNow } from '@/core/device/use-now.ts'
import { findStartDelay } from '../../facts.ts'

/** Says why a tournament doesn't begin though its time has come, and what happens next. */
export function StartDelay({ tournament }: { tournament: Parameters<typeof findStartDelay>[0] }) {
  const [wait, next] = findStartDelay(tournament, useNow()) ?? []
  return (
    wait && (
      <Text size="sm" fw={400}>
        <b>{wait}.</b> {next}
      </Text>
    )
  )
}
