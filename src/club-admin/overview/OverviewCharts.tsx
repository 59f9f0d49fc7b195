import '@mantine/charts/styles.css'
import { AreaChart, DonutChart } from '@mantine/charts'
import dayjs from 'dayjs'
import { Card } from '@/ui/Card.tsx'
import { type ClubFigures, countByStatus, startsOfDays } from './figures.ts'
import classes from './OverviewCharts.module.css'

const CLUB_DASHBOARD_COLORS = ['accent.6', 'live.6', '#60a5fa', 'warning.6', '#a78bfa'] as const

const NOTHING = [{ name: 'Пусто', value: 1, color: 'dark.4' }]

/** A module of its own: the figures needn't wait for the charts' library. */
export default function OverviewCharts({ figures }: { figures: ClubFigures }) {
  const week = startsOfDays(new Date()).map((day, index) => ({
    day: dayjs(day).format('dd'),
    results: figures.results_by_day[index] ?? 0,
    tournaments: figures.finished_by_day[index] ?? 0,
  }))
  const statuses = countByStatus(figures).map((status, index) => ({
    ...status,
    color: CLUB_DASHBOARD_COLORS[index % CLUB_DASHBOARD_COLORS.length] as string,
  }))
  return (
    <div className={classes.charts}>
      <Card title="Активность за неделю">
        <AreaChart
          h={220}
          data={week}
          dataKey="day"
          curveType="monotone"
          series={[
            { name: 'results', label: 'Результаты', color: CLUB_DASHBOARD_COLORS[0] },
            { name: 'tournaments', label: 'Турниры', color: CLUB_DASHBOARD_COLORS[1] },
          ]}
          withLegend
          yAxisProps={{ allowDecimals: false, width: 32 }}
        />
      </Card>
      <Card title="Статус турниров">
        <div className={classes.statuses}>
          <DonutChart
            data={statuses.length ? statuses : NOTHING}
            size={170}
            thickness={20}
            paddingAngle={statuses.length > 1 ? 4 : 0}
            withTooltip={statuses.length > 0}
            strokeWidth={0}
            chartLabel={`${figures.tournaments} всего`}
          />
          {statuses.length ? (
            <ul>
              {statuses.map(({ name, value, color }) => (
                <li key={name}>
                  <i
                    style={{
                      background: color.startsWith('#')
                        ? color
                        : `var(--mantine-color-${color.replace('.', '-')})`,
                    }}
                  />
                  {name}
                  <b>{value}</b>
                </li>
              ))}
            </ul>
          ) : (
            <p>Нет данных</p>
          )}
        </div>
      </Card>
    </div>
  )
}
