import { Button, Group, Stack } from '@mantine/core'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import type { ImportRow } from './import-rows.ts'
import { TakeBack } from './TakeBack.tsx'
import type { FileImport } from './use-file-import.ts'

interface ImportOutcomeProps<Row extends ImportRow> {
  from: FileImport<Row>
  /** What each outcome is called: «Обновлено». */
  outcomes: readonly (readonly [label: string, outcome: string])[]
  /** What stands above the rows that were left out. */
  refusedTitle?: string
  /** Whom a row was about. */
  name: (row: Row) => string
  /** What the button says that ends this step. */
  action: string
  onAction: () => void
}

/** The last step of an import: what became of the rows, and why some were left out. */
export function ImportOutcome<Row extends ImportRow>(props: ImportOutcomeProps<Row>) {
  const { rows, fates } = props.from
  const all = [...fates.values()]
  const refused = rows.flatMap((row) => {
    const reason = fates.get(row.id)?.reason
    return reason ? [{ id: row.id, name: props.name(row), reason }] : []
  })
  return (
    <Stack gap="lg">
      <Figures
        items={props.outcomes.map(([label, outcome]) => [
          label,
          all.filter((fate) => fate.outcome === outcome).length,
        ])}
      />
      {refused.length > 0 && (
        <Stack gap="sm">
          {props.refusedTitle && <SectionHeading level={4} title={props.refusedTitle} />}
          <RowList rows={refused}>
            {({ id, name, reason }) => (
              <Row key={id} title={name || `Строка ${id}`} caption={`Строка ${id}. ${reason}`} />
            )}
          </RowList>
        </Stack>
      )}
      <Group gap="sm">
        <Button onClick={props.onAction}>{props.action}</Button>
        <TakeBack clubId={props.from.clubId} onDone={props.from.reset} />
      </Group>
    </Stack>
  )
}
