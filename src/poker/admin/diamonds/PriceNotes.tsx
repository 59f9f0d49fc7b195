/*
 * Shows fixed rouble amounts beside the diamonds they buy, and the least tournament fee; nothing
 * here is read from the backend.
 */
import { SimpleGrid } from '@mantine/core'
import { Facts } from '@/ui/figures/Facts.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatNumber, formatRubles } from '@/ui/text/format.ts'

/**
 * Multiplies each price: 100 roubles give 500 diamonds, 5000 give 25 000.
 */
const DIAMONDS_PER_ROUBLE = 5
const PRICES = [100, 500, 1000, 5000]

/** What diamonds cost, and what they buy. */
export const PriceNotes = () => (
  <SimpleGrid minColWidth="16rem">
    <Card title="Курс обмена">
      <Facts
        items={PRICES.map((price) => [
          formatRubles(price),
          `${formatNumber(price * DIAMONDS_PER_ROUBLE)} 💎`,
        ])}
      />
    </Card>
    <Card title="Турниры" caption="Минимальный взнос: 100 💎" />
  </SimpleGrid>
)
