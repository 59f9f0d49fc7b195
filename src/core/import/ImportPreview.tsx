/*
 * Shows what a file's rows will turn into before they are stored, and lets somebody filter them,
 * tick them and start the import. The rows, ticks, progress and actions come from the `from`
 * object; the only state held here is the label of the group on view. Rows are sorted into groups,
 * the table shows one group, and the bar below hands over to `from.store` or `from.reset`.
 */
import { Button, Progress, Text } from '@mantine/core'
import { type ReactNode, useMemo, useState } from 'react'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { ActionBar } from '@/ui/surfaces/ActionBar.tsx'
import { DataTable } from '@/ui/tables/DataTable.tsx'
import type { Column } from '@/ui/tables/data-table.ts'
import { AllNew } from './AllNew.tsx'
import { TickedRows } from './FateSwitch.tsx'
import classes from './ImportPreview.module.css'
import { type ImportRow, isAsked } from './import-rows.ts'
import type { FileImport } from './use-file-import.ts'

interface ImportPreviewProps<Row extends ImportRow> {
  from: FileImport<Row>
  /** One of them tells what will become of a row, or its problem. */
  columns: readonly Column<Row>[]
  /** Lets somebody say whom a row means. */
  who: (row: Row) => ReactNode
  searchedBy: (row: Row) => string[]
  /** What the rows that can be stored fall into: «Найдено», «Новые». */
  groups: readonly (readonly [label: string, holds: (row: Row) => boolean])[]
  action: string
  /** What the button says that leads back to the choice of a file. */
  back?: string
}

/**
 * An empty problem counts as none. The same test sorts the rows into groups and tells the table
 * which of them may be ticked, so a row under «С ошибкой» can't be ticked.
 */
const isStorable = ({ problem }: ImportRow) => !problem

/** The second step of an import: what will become of each row, and which of them are wanted. */
export function ImportPreview<Row extends ImportRow>(props: ImportPreviewProps<Row>) {
  const { from, columns, searchedBy, action, back = 'Отмена' } = props
  const { rows, chosen, isStoring } = from
  // Holds the label rather than the rows, so the table follows when `rows` changes. If the group
  // of this label has become empty and dropped out, the table falls back to all rows.
  const [shown, setShown] = useState('Все')
  // Five rows, one with a problem, three found and one new, give the counts 5, 3, 1 and 1; without
  // the faulty row the last choice disappears. A row stands in each group whose test holds for it.
  // The memo lasts only while `props.groups` stays the same array, so one built anew at each
  // render has the groups computed again.
  const groups = useMemo(
    () =>
      [
        { label: 'Все', rows },
        ...props.groups.map(([label, holds]) => ({
          label,
          rows: rows.filter((row) => isStorable(row) && holds(row)),
        })),
        { label: 'С ошибкой', rows: rows.filter((row) => !isStorable(row)) },
      ].filter((group) => group.rows.length),
    [rows, props.groups],
  )
  // While storing, both buttons are disabled, so neither a second import nor a reset can be
  // started from here.
  return (
    <div className={classes.preview}>
      {from.unused.columns.length > 0 && (
        <Text c="dimmed" mb="md">
          Не импортируются колонки: {from.unused.columns.map((heading) => `«${heading}»`).join(', ')}
        </Text>
      )}
      {from.unused.sheets > 0 && (
        <Text c="dimmed" mb="md">
          Не импортируются другие листы: {from.unused.sheets}
        </Text>
      )}
      <AllNew asked={rows.filter(isAsked)} onChoose={from.choosePeople} />
      <TickedRows value={from.selection}>
        <DataTable
          label="Строки файла"
          rows={groups.find(({ label }) => label === shown)?.rows ?? rows}
          columns={columns}
          searchedBy={searchedBy}
          filters={
            <Choices
              label="Какие строки показать"
              options={groups.map(({ label, rows }) => ({
                value: label,
                label: `${label}:`,
                count: rows.length,
              }))}
              value={shown}
              onChange={setShown}
            />
          }
          selection={from.selection}
          actions={props.who}
          isTickable={isStorable}
          empty={null}
        />
      </TickedRows>
      <ActionBar
        about={
          isStoring ? (
            <Progress value={from.share * 100} aria-label="Импортировано" />
          ) : (
            `Выбрано: ${chosen.length} из ${rows.length}`
          )
        }
      >
        <Button variant="default" disabled={isStoring} onClick={from.reset}>
          {back}
        </Button>
        <Button disabled={isStoring || !chosen.length} onClick={from.store}>
          {isStoring ? 'Импорт...' : `${action} (${chosen.length})`}
        </Button>
      </ActionBar>
    </div>
  )
}
