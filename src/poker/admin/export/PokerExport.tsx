import { Stack } from '@mantine/core'
import { CreditTransactionsHistory } from './CreditTransactionsHistory.tsx'
import { PokerDataExport } from './PokerDataExport.tsx'

/** What can be taken along as a file. */
export default function PokerExport() {
  return (
    <Stack gap="xl">
      <PokerDataExport />
      <CreditTransactionsHistory />
    </Stack>
  )
}
