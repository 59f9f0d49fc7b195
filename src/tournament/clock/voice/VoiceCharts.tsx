/*
 * Draws the counted commands as a bar chart by kind and a ring of successes against errors. Both
 * use the figures already computed by countCommands, and the ring's legend is written by hand
 * below it.
 */
import '@mantine/charts/styles.css'
import { BarChart, DonutChart } from '@mantine/charts'
import { Card } from '@/ui/Card.tsx'
import type { countCommands } from './command-figures.ts'
import classes from './VoiceAnalytics.module.css'

/**
 * Labels are turned and end at their tick so that long command names don't overlap. The axis
 * height of 84 leaves them room, and interval 0 keeps a label under every bar.
 */
const SLANTED = { angle: -35, textAnchor: 'end', fill: 'currentColor', fontSize: 13 } as const

/** A module of its own: only those who look at the charts load their library. */
export default function VoiceCharts({ figures }: { figures: ReturnType<typeof countCommands> }) {
  // Feeds both ring and legend, so their colours agree. The legend turns 'live.6' into the
  // variable --mantine-color-live-6.
  const outcomes = [
    { name: 'Успешные', value: figures.successful, color: 'live.6' },
    { name: 'Ошибки', value: figures.failed, color: 'danger.6' },
  ]
  return (
    <div className={classes.charts}>
      <Card title="Популярность команд">
        <BarChart
          h={300}
          data={figures.kinds}
          dataKey="command"
          series={[{ name: 'count', label: 'Команд', color: 'accent.6' }]}
          gridAxis="xy"
          maxBarWidth={56}
          xAxisProps={{ tick: SLANTED, height: 84, interval: 0 }}
          yAxisProps={{ allowDecimals: false, width: 32 }}
        />
      </Card>
      <Card title="Соотношение успех/ошибки">
        <DonutChart className={classes.ring} data={outcomes} size={200} thickness={50} />
        <ul className={classes.legend}>
          {outcomes.map(({ name, value, color }) => (
            <li key={name} style={{ '--mark': `var(--mantine-color-${color.replace('.', '-')})` } as object}>
              {name}: {value}
            </li>
          ))}
        </ul>
      </Card>
    </div>
  )
}
