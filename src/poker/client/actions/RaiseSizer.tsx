/*
 * Lets a player set the total of a raise by preset, by slider or one step at a time. The amount
 * lives with the parent: each control asks for a new one through change, which passes it to
 * fitRaise before onChange, and the result comes back as `amount`. Nothing is bet from here.
 */
import { ActionIcon, CloseButton, Slider, UnstyledButton } from '@mantine/core'
import { Minus, Plus } from 'lucide-react'
import { formatCompactChips } from '../../table-kit/amounts.ts'
import classes from './ActionPanel.module.css'
import { fitRaise, type RaiseRange, raisePresets } from './raise-sizes.ts'

interface RaiseSizerProps {
  /**
   * A preset is lit only when it equals this exactly; between two presets none is.
   */
  amount: number
  onChange: (amount: number) => void
  range: RaiseRange
  pot: number
  onClose: () => void
}

/** How much to bet, chosen with a thumb. */
export function RaiseSizer({ amount, onChange, range, pot, onClose }: RaiseSizerProps) {
  // The slider moves in steps from minRaise, so it may stop short of maxRaise. With 200 to 1050 in
  // steps of 100 it reaches 1000; as 1000 + 100 is over 1050, that becomes 1050, while 900 stays
  // 900. When both ends are equal, the slider gets an end one higher so that it has some length,
  // and this same rule brings the extra chip back to maxRaise.
  const { minRaise, maxRaise, step } = range
  // The steppers don't look at the ends: at 200 with a step of 100, minus asks for 100. Fitting
  // that is left to fitRaise, so no control should call onChange directly.
  const change = (next: number) => onChange(fitRaise(next, range))
  return (
    <div className={classes.sizer} data-sizing>
      <div className={classes.presets}>
        {raisePresets(pot, range).map((preset) => (
          <RaisePresetButton
            key={preset.label}
            label={preset.label}
            isActive={preset.amount === amount}
            onClick={() => change(preset.amount)}
          />
        ))}
        <CloseButton size={34} aria-label="Закрыть" onClick={onClose} />
      </div>
      <div className={classes.slider}>
        <ActionIcon variant="default" aria-label="Меньше" data-stepper onClick={() => change(amount - step)}>
          <Minus size={18} aria-hidden />
        </ActionIcon>
        <div>
          <Slider
            size="lg"
            thumbSize={24}
            classNames={{ label: classes.bubble }}
            color="warning"
            thumbLabel="Размер ставки"
            labelAlwaysOn
            label={formatCompactChips}
            min={minRaise}
            max={Math.max(minRaise + 1, maxRaise)}
            step={step}
            value={amount}
            // Its last step may end before the whole stack.
            onChange={(next) => change(next + step > maxRaise ? maxRaise : next)}
          />
          <span>{formatCompactChips(minRaise)}</span>
          <span>{formatCompactChips(maxRaise)}</span>
        </div>
        <ActionIcon variant="default" aria-label="Больше" data-stepper onClick={() => change(amount + step)}>
          <Plus size={18} aria-hidden />
        </ActionIcon>
      </div>
    </div>
  )
}

interface RaisePresetButtonProps {
  label: string
  isActive: boolean
  onClick: () => void
}

const RaisePresetButton = ({ label, isActive, onClick }: RaisePresetButtonProps) => (
  <UnstyledButton className={classes.preset} aria-pressed={isActive} onClick={onClick}>
    {label}
  </UnstyledButton>
)
