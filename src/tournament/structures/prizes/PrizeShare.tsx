import { DecimalInput } from '@/ui/inputs/DecimalInput.tsx'
import classes from './PrizeShare.module.css'
import type { PrizePlace, totalPrizes } from './prize-structure.ts'

interface PrizeShareProps {
  row: PrizePlace
  /** Makes it editable. */
  onChange?: (place: number, percentage: number) => void
}

const percent = (value: number) => `${value.toFixed(1)}%`

/** What a place gets of the pool. */
export const PrizeShare = ({ row: { place, percentage }, onChange }: PrizeShareProps) =>
  onChange ? (
    <DecimalInput
      className={classes.percentage}
      aria-label={`Процент, ${place} место`}
      step={0.1}
      min={0}
      max={100}
      decimalScale={2}
      suffix="%"
      value={percentage}
      onChange={(typed) => onChange(place, typed)}
    />
  ) : (
    percent(percentage)
  )

/** All places together: red as long as that isn't the whole pool. */
export const TotalShare = ({ total }: { total: ReturnType<typeof totalPrizes> }) => (
  <span className={classes.total} data-complete={total.isComplete}>
    {percent(total.percentage)}
  </span>
)
