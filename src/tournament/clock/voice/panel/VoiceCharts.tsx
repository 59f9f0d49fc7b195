/*
 * Draws the counted commands twice: how often each kind was given, and how many succeeded or
 * failed. Both charts use the figures passed in and count nothing themselves.
 */
import { BarChart, DonutChart } from '@mantine/charts'
import { Card } from '@/ui/surfaces/Card.tsx'
import type { countCommands } from '../command-figures.ts'
import classes from './VoiceAnalytics.module.css'

/**
 * Height given to each kind of command, so the chart grows with the list: three kinds make 3 * 40
 * + 40 = 160.
 */
const ROW_HEIGHT = 40

/** A module of its own: only those who look at the charts load their library. */
export default function VoiceCharts({ figures }: { figures: ReturnType<typeof countCommands> }) {
  // One list feeds both the ring and its legend, so their colours cannot drift apart. The legend
  // turns the theme notation into a CSS variable: live.6 becomes --mantine-color-live-6.
  const outcomes = [
    { name: 'Успешные', value: figures.successful, color: 'live.6' },
    { name: 'Ошибки', value: figures.failed, color: 'danger.6' },
  ]
  return (
    <div className={classes.charts}>
      <Card title="Популярность команд">
        {/* Lying bars leave the names of commands whole, also on a phone. */}
        <BarChart
          h={figures.kinds.length * ROW_HEIGHT + 40}
          orientation="vertical"
          data={figures.kinds}
          dataKey="command"
          series={[{ name: 'count', label: 'Команд', color: 'accent.6' }]}
          gridAxis="x"
          maxBarWidth={24}
          xAxisProps={{ allowDecimals: false }}
          yAxisProps={{ width: 130 }}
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
