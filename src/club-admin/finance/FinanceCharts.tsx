/*
 * Draws up to three charts from a finance summary: a ring of income by source, stacked bars by
 * tournament and a line of turnover and points by month. Each card appears only if its own data
 * suffices, so a summary may yield fewer. The series names double as keys into the summary's rows
 * and must match them exactly, or a series stays blank.
 */
import { AreaChart, BarChart } from '@mantine/charts'
import { SimpleGrid } from '@mantine/core'
import { ChartPlace } from '@/ui/charts/ChartPlace.tsx'
import { ShareRing } from '@/ui/charts/ShareRing.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatNumber, formatRubles } from '@/ui/text/format.ts'
import { MONEY_COLORS } from './money-colors.ts'
import { type FinanceSummary, percentOf } from './summary.ts'

/** 2250 is «2,25k». */
const formatThousands = (value: number) =>
  value >= 1000 ? `${String(Math.round(value / 10) / 100).replace('.', ',')}k` : String(value)

/**
 * Given both to ChartPlace and, through AXES, to the chart inside it, so that the two agree.
 */
const HEIGHT = 260
/**
 * Spread first into both charts, so a prop written after it wins. The axis shortens its numbers to
 * fit 44 pixels, 2250 to «2,25k» and 999 left as it is, while the tooltip shows them in full.
 */
const AXES = {
  h: HEIGHT,
  withLegend: true,
  // As the parts lie on each other, not by the alphabet.
  legendProps: { itemSorter: null },
  valueFormatter: formatNumber,
  yAxisProps: { width: 44, tickFormatter: formatThousands },
}

/** A module of its own: the figures needn't wait for the charts' library. */
export default function FinanceCharts({ summary }: { summary: FinanceSummary }) {
  // The monthly chart needs two months or more: a single point makes no line, and with the dots
  // turned off nothing would be seen. The ring's percentages are shares of totalRevenue.
  const { totalRevenue, revenueBreakdown, chartData, barChartData } = summary
  return (
    <>
      <SimpleGrid minColWidth="24rem">
        {revenueBreakdown.length > 0 && (
          <Card title="Структура доходов">
            <ShareRing
              parts={revenueBreakdown}
              hasBars
              label={`${formatRubles(totalRevenue)} итого`}
              format={(value) => `${formatRubles(value)} (${percentOf(value, totalRevenue)}%)`}
            />
          </Card>
        )}
        {barChartData.length > 0 && (
          <Card title="Оборот по турнирам">
            <ChartPlace height={HEIGHT}>
              <BarChart
                {...AXES}
                type="stacked"
                data={barChartData}
                dataKey="name"
                series={[
                  { name: 'Buy-in', color: MONEY_COLORS.entries },
                  { name: 'Реентри', color: MONEY_COLORS.reentries },
                  { name: 'Аддоны', color: MONEY_COLORS.addons },
                ]}
              />
            </ChartPlace>
          </Card>
        )}
      </SimpleGrid>
      {chartData.length > 1 && (
        <Card title="Динамика по месяцам">
          <ChartPlace height={HEIGHT}>
            <AreaChart
              {...AXES}
              data={chartData}
              dataKey="month"
              series={[
                { name: 'revenue', label: 'Оборот (₽)', color: 'accent' },
                { name: 'rps', label: 'RPS', color: 'warning', strokeDasharray: '5 5' },
              ]}
              // The newest month comes first in the list; time runs to the right.
              xAxisProps={{ reversed: true }}
              curveType="linear"
              withDots={false}
            />
          </ChartPlace>
        </Card>
      )}
    </>
  )
}
