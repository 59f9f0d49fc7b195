import { NumberInput, Slider } from '@mantine/core'
import { byHandle } from '@/ui/inputs/by-handle.ts'
import classes from './Calibration.module.css'

interface CoordinateFieldProps {
  label: string
  value: number
  onChange: (value: number) => void
  /** What may be typed. */
  min: number
  max: number
  /** How far the slider goes to either side, where that is less. */
  reach?: number
}

/** One coordinate, typed or pushed. */
export function CoordinateField({ label, value, onChange, min, max, reach }: CoordinateFieldProps) {
  return (
    <div className={classes.coordinate}>
      <NumberInput
        label={label}
        value={value}
        onChange={(next) => onChange(Number(next) || 0)}
        min={min}
        max={max}
        clampBehavior="strict"
        step={0.5}
        decimalScale={1}
      />
      <Slider
        {...byHandle}
        thumbLabel={label}
        value={value}
        onChange={onChange}
        min={reach ? -reach : min}
        max={reach ?? max}
        step={0.5}
        label={null}
      />
    </div>
  )
}
