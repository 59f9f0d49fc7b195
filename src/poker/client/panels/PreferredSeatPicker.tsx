import { UnstyledButton } from '@mantine/core'
import classes from './PreferredSeatPicker.module.css'

interface PreferredSeatPickerProps {
  /** From 0. It may have been chosen at a larger table. */
  selected: number
  onChange: (place: number) => void
  maxSeats: number
}

/** From where somebody without a seat looks at the table. */
export const PreferredSeatPicker = ({ selected, onChange, maxSeats }: PreferredSeatPickerProps) => (
  <div className={classes.picker}>
    <small>Выберите предпочтительную позицию (вы всегда будете видеть себя внизу)</small>
    <div className={classes.table}>
      <span>Стол</span>
      {Array.from({ length: maxSeats }, (_, place) => {
        const angle = (place / maxSeats) * 2 * Math.PI - Math.PI / 2
        return (
          <UnstyledButton
            // biome-ignore lint/suspicious/noArrayIndexKey: places are numbers
            key={place}
            style={{ left: `${50 + 45 * Math.cos(angle)}%`, top: `${50 + 40 * Math.sin(angle)}%` }}
            aria-pressed={place === selected % maxSeats}
            aria-label={`Позиция ${place + 1}`}
            onClick={() => onChange(place)}
          >
            {place + 1}
          </UnstyledButton>
        )
      })}
    </div>
    <small>Выбрано: Позиция {(selected % maxSeats) + 1}</small>
  </div>
)
