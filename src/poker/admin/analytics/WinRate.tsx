import { Text } from '@mantine/core'

/** Big blinds that somebody wins in a hundred hands. */
export const WinRate = ({ bbPer100, hasUnit }: { bbPer100: number; hasUnit?: boolean }) => (
  <Text span inherit c={bbPer100 < 0 ? 'danger.3' : 'live'}>
    {bbPer100.toFixed(2)}
    {hasUnit && ' BB/100'}
  </Text>
)
