import { DonutChart } from '@mantine/charts'
import type { LucideIcon } from 'lucide-react'
import { ChartPlace } from './ChartPlace.tsx'
import classes from './ShareRing.module.css'

const SIZE = 170

interface ShareRingProps {
  /** Colours are CSS: `var(--accent)`. */
  parts: readonly { name: string; value: number; color: string; icon?: LucideIcon }[]
  /** Names parts without a value, too. */
  isWhole?: boolean
  /** In the middle: what the parts are together. */
  label?: string
  /** Each part's share as a bar below its name. */
  hasBars?: boolean
  format?: (value: number) => string
}

const NOTHING = [{ name: 'Пусто', value: 1, color: 'var(--line)' }]

/** Parts of a whole as a ring, with what each colour means. Charts load their library: import them lazily. */
export function ShareRing({ parts, isWhole, label, hasBars, format = String }: ShareRingProps) {
  const shown = parts.filter(({ value }) => value > 0)
  const total = shown.reduce((whole, { value }) => whole + value, 0)
  return (
    <div className={classes.share}>
      <ChartPlace height={SIZE} width={SIZE}>
        <DonutChart
          data={shown.length ? shown : NOTHING}
          size={SIZE}
          thickness={20}
          paddingAngle={shown.length > 1 ? 4 : 0}
          strokeWidth={0}
          valueFormatter={shown.length ? format : () => ''}
          chartLabel={label}
          // The list beside it says the same: keyboard and screen readers skip the ring.
          pieProps={{ rootTabIndex: -1 }}
          pieChartProps={{ accessibilityLayer: false }}
        />
      </ChartPlace>
      {shown.length ? (
        <ul>
          {(isWhole ? parts : shown).map(({ name, value, color, icon: Icon }) => (
            <li key={name}>
              <i style={{ background: color }} />
              {Icon && <Icon size={18} aria-hidden />}
              <span>{name}</span>
              <b>{format(value)}</b>
              {hasBars && (
                <hr
                  style={{
                    background: `linear-gradient(90deg, ${color} ${(100 * value) / total}%, var(--line) 0)`,
                  }}
                />
              )}
            </li>
          ))}
        </ul>
      ) : (
        <p>{label ? 'Нет данных' : 'Пусто'}</p>
      )}
    </div>
  )
}
