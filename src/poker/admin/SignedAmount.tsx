import { Text } from '@mantine/core'
import { formatNumber } from '@/ui/text/format.ts'

/** Green with a plus, or red with a minus. */
export const SignedAmount = ({ amount }: { amount: number }) => (
  <Text span inherit c={amount < 0 ? 'danger.3' : 'live'}>
    {amount < 0 ? '' : '+'}
    {formatNumber(amount)}
  </Text>
)
