/*
 * Explains the calibration in three cards: the felt's bounds for the given mode, fixed notes on
 * how settings take effect, and a legend of the table's parts. It keeps no state. The bounds come
 * from the same `RAIL_BOUNDS` that the preview draws its outline with, so the figures and the
 * picture change together.
 */
import { Facts } from '@/ui/figures/Facts.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import type { LayoutMode } from '../places.ts'
import classes from './Calibration.module.css'
import { RAIL_BOUNDS } from './CalibrationPreview.tsx'

/**
 * The first word of each pair is both the React key and the `data-part` attribute of its row, so
 * it has to stay unique.
 */
const LEGEND = [
  ['rail', 'Металлический бортик (outer rail)'],
  ['leather', 'Кожаная обивка (leather padding)'],
  ['felt', 'Фелт (felt surface)'],
  ['line', 'Жёлтая линия — граница для размещения аватаров'],
] as const

/** What the numbers mean, and where they take effect. */
export const CalibrationNotes = ({ mode }: { mode: LayoutMode }) => (
  <>
    <Card title={`Границы бортика (${mode})`}>
      <Facts
        items={(['left', 'right', 'top', 'bottom'] as const).map((side) => [
          side.charAt(0).toUpperCase() + side.slice(1),
          `${RAIL_BOUNDS[mode][side]}%`,
        ])}
      />
    </Card>

    <Card title="Как применяются настройки">
      <div className={classes.notes}>
        <p>
          • Настройки сохраняются в <code>localStorage</code>
        </p>
        <p>
          • Применяются к <b>FullscreenPokerTable</b> (обёртка стола)
        </p>
        <p>• Позиции аватаров рассчитываются относительно бортика</p>
        <p>
          • После сохранения <b>обновите страницу</b> с покерным столом
        </p>
      </div>
    </Card>

    <Card title="Элементы стола">
      <ul className={classes.legend}>
        {LEGEND.map(([part, name]) => (
          <li key={part} data-part={part}>
            {name}
          </li>
        ))}
      </ul>
    </Card>
  </>
)
