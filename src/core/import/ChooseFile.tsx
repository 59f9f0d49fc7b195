/*
 * Draws the drop zone for a spreadsheet, hands the chosen file to `from.readFile`, and puts the
 * column notes, the template button and `TakeBack` below it. It keeps no state of its own.
 */
import { Button, Group, Stack } from '@mantine/core'
import { Download, FileSpreadsheet } from 'lucide-react'
import type { ReactNode } from 'react'
import { FileDrop } from '../files/FileDrop.tsx'
import type { ImportRow } from './import-rows.ts'
import { TakeBack } from './TakeBack.tsx'
import type { FileImport } from './use-file-import.ts'

interface ChooseFileProps<Row extends ImportRow> {
  /**
   * Its `isReading` puts the waiting text on the drop zone, and its `reset` runs when `TakeBack`
   * reports that it is done.
   */
  from: FileImport<Row>
  /** Gives a file to fill in. */
  onTemplate: () => void
  /**
   * Label of the button that calls `onTemplate`.
   */
  template: string
  /**
   * Replaces just the bold line; the formats below it stay. An empty string counts as given, since
   * `??` falls back only on null or undefined.
   */
  invitation?: string
  /** Which columns it should have. */
  children: ReactNode
}

/** The first step of an import. */
export const ChooseFile = <Row extends ImportRow>(props: ChooseFileProps<Row>) => (
  <Stack gap="lg">
    <FileDrop
      accept=".csv,.txt,.xlsx,.xls"
      icon={FileSpreadsheet}
      invitation={
        <>
          <strong>{props.invitation ?? 'Перетащите файл сюда или нажмите для выбора'}</strong>
          <small>Поддерживается CSV (.csv) и Excel (.xlsx, .xls)</small>
          <Button component="span">Выбрать файл</Button>
        </>
      }
      busy={props.from.isReading && 'Читаем файл…'}
      onFile={props.from.readFile}
    />
    <div>{props.children}</div>
    <Group gap="sm">
      <Button variant="default" leftSection={<Download size={18} />} onClick={props.onTemplate}>
        {props.template}
      </Button>
      <TakeBack clubId={props.from.clubId} onDone={props.from.reset} />
    </Group>
  </Stack>
)
