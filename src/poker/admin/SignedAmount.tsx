import { Text } from '@mantine/core'
import { formatNumber } from '@/ui/text/format.ts'

/** What somebody has got or lost. */
export const SignedAmount = ({ amount }: { amount: number }) => (
  <Text span inherit c={amount < 0 ? 'danger.3' : 'live'}>
    {amount < 0 ? '' : '+'}
    {formatNumber(amount)}
  </Text>
)
