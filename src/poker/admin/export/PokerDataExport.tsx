/*
 * Lets one of the DATASETS be chosen, with a period where it has one, and saves it as CSV. The
 * button hands both to saveDataset, which reads the rows, starts the download and returns their
 * number for the closing message. The dataset is kept in the address, the period only in local
 * state.
 */
import { Button, Group, Select, SimpleGrid, Stack, Text } from '@mantine/core'
import dayjs from 'dayjs'
import { Download } from 'lucide-react'
import { useState } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import { downloadCsv } from '@/core/files/csv.ts'
import { useChoiceInAddress } from '@/core/site/filter-in-address.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted } from '@/ui/text/format.ts'
import { DATASETS, MOST_ROWS } from './datasets.ts'
import { earliestOf, PERIODS, type Period } from './periods.ts'

const RECORDS = ['запись', 'записи', 'записей'] as const

/** The day that all devices agree on. */
export const today = () => dayjs().format('YYYY-MM-DD')

/**
 * The name comes from the choice as a plain string, so it is looked up again here and an unknown
 * one throws before anything is read.
 */
async function saveDataset(name: string, period: Period) {
  const dataset = DATASETS.find(({ value }) => value === name)
  if (!dataset) throw new Error(`There is no ${name}`)
  // Counts back from backendNow() rather than from the device's clock. The start is passed to
  // every dataset; those without a period have readers that take no argument and ignore it.
  const rows = await dataset.read(earliestOf(period, new Date(backendNow())))
  downloadCsv(rows, dataset.columns, `poker_${name}_${today()}`)
  return rows.length
}

/** One of the lists of online poker, as a file for spreadsheets. */
export function PokerDataExport() {
  const [chosen, choose] = useChoiceInAddress('data', DATASETS)
  // Stays as it is when another dataset is chosen, even while its field is disabled.
  const [period, setPeriod] = useState<Period>('all')
  const [save, isSaving] = useWrite(saveDataset, {
    done(count) {
      const told = `Экспортировано ${counted(count, RECORDS)}`
      // At 99 999 rows only the count is told. At exactly 100 000 the reading may have stopped at
      // its limit, and nothing tells that apart from a list that just ends there, so the hint is
      // added.
      return count < MOST_ROWS ? told : [told, 'Это самые новые. За остальными выберите период короче']
    },
    failed: 'Ошибка при экспорте',
  })
  return (
    <Stack gap="lg">
      <SectionHeading title="Экспорт данных" caption="Выгрузка статистики в CSV формате" />
      <SimpleGrid minColWidth="9rem">
        {DATASETS.map(({ value, emoji, label, note }) => (
          <Card
            key={value}
            leading={<span aria-hidden>{emoji}</span>}
            title={label}
            caption={note}
            isSelected={value === chosen}
            onClick={() => choose(value)}
          />
        ))}
      </SimpleGrid>
      <Group align="end">
        <Select
          label="Период:"
          allowDeselect={false}
          data={PERIODS}
          disabled={!DATASETS.find(({ value }) => value === chosen)?.hasPeriod}
          value={period}
          onChange={(value) => value && setPeriod(value)}
        />
        <Button
          leftSection={<Download size={18} aria-hidden />}
          disabled={isSaving}
          onClick={() => save(chosen, period)}
        >
          {isSaving ? 'Экспорт...' : 'Скачать CSV'}
        </Button>
      </Group>
      <Text size="sm" c="dimmed">
        Формат: CSV (Excel, Google Sheets)
      </Text>
    </Stack>
  )
}
