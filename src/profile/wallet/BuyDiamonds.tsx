/*
 * Sells diamonds for a sum in roubles, chosen from the packages or typed in. Both ways write to
 * the same roubles field, and isPackage remembers which was used, so that only one of the two
 * controls shows the sum. Submitting books the purchase through bookOnce, reports the diamonds
 * bought and then calls onClose.
 */
import { Button, SimpleGrid } from '@mantine/core'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { bookOnce } from '@/core/writing/book-once.ts'
import { Refused } from '@/core/writing/write.ts'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { formatNumber, formatRubles } from '@/ui/text/format.ts'
import classes from './BuyDiamonds.module.css'
import { DIAMOND_PACKAGES, diamondsFor, SMALLEST_PURCHASE } from './diamonds.ts'

interface BuyDiamondsProps {
  playerId: string
  onClose: () => void
}

/** One of the packages, or a sum of one's own. */
export function BuyDiamonds({ playerId, onClose }: BuyDiamondsProps) {
  // Starts at zero, which is below SMALLEST_PURCHASE, so the form can't be submitted until a sum
  // is chosen.
  const form = useSubmitForm({
    stored: { roubles: 0, isPackage: false },
    async submit(_, { roubles }) {
      const { success, error } = await bookOnce('purchase_diamonds', {
        p_player_id: playerId,
        p_rubles: roubles,
      })
      // An answer without success has to be thrown, or the form would go on to report diamonds
      // that weren't bought.
      if (!success) throw new Refused(error ?? 'Ошибка')
      // Handed to done below: 200 roubles at 5 diamonds each are reported as 1000.
      return diamondsFor(roubles)
    },
    done: (diamonds) => `+${formatNumber(diamonds)} 💎`,
    failed: 'Ошибка',
    isFleeting: true,
    onDone: onClose,
  })
  const { roubles, isPackage } = form.values
  return (
    <SubmitForm
      form={form}
      action={`Купить ${formatNumber(diamondsFor(roubles))} 💎`}
      onCancel={onClose}
      isBlocked={roubles < SMALLEST_PURCHASE}
    >
      <SimpleGrid cols={2} spacing="sm">
        {DIAMOND_PACKAGES.map((price) => {
          // Typing 200 by hand doesn't light up the package of 200, because isPackage is false
          // then. Picking that package sets it to true and empties the input.
          const isChosen = isPackage && roubles === price
          return (
            <Button
              key={price}
              className={classes.package}
              variant={isChosen ? 'light' : 'default'}
              aria-pressed={isChosen}
              onClick={() => form.set({ roubles: price, isPackage: true })}
            >
              <span>
                {formatNumber(diamondsFor(price))} 💎<small>{formatRubles(price)}</small>
              </span>
            </Button>
          )
        })}
      </SimpleGrid>
      <WholeNumberInput
        aria-label="Своя сумма"
        placeholder={`Своя сумма (мин. ${formatRubles(SMALLEST_PURCHASE)})`}
        min={SMALLEST_PURCHASE}
        hideControls
        value={isPackage ? '' : roubles || ''}
        onChange={(typed) => form.set({ roubles: typed, isPackage: false })}
      />
    </SubmitForm>
  )
}
