import { useRef, useState } from 'react'
import { useLeaving, useLeft } from '@/ui/dialogs/left.ts'
import { useUnsavedWork } from '@/ui/dialogs/unsaved-work.ts'
import { randomId } from '../random-id.ts'
import type { Message } from '../writing/messages.ts'
import { useWrite } from '../writing/use-write.ts'
import { choosePeople, type ImportRow } from './import-rows.ts'
import { lastImportKey } from './last-import.ts'
import { type CountHeadings, readTableFile, type TableLine } from './table-file.ts'

/** What became of a row, in a word of the room that imports it; 'skipped' was not stored. */
export interface RowFate {
  outcome: string | null
  /** Why it was not stored. */
  reason: string | null
}

interface FileImportOptions<Row extends ImportRow> {
  /** Without a club the players are the platform's. */
  clubId?: string
  countHeadings: CountHeadings
  /**
   * Makes rows of the lines and looks up whom they mean. Refuses a file that holds none. `unused` are the columns that nothing
   * is taken from.
   */
  read: (lines: TableLine[]) => Promise<{ rows: Row[]; unused: string[] }>
  /** Said once the preview opens. */
  found?: (rows: Row[]) => Message
  failedReading: string
  /** Ticked when the preview opens; without it all that can be stored. */
  isWanted?: (row: Row) => boolean
  /** Stores some of the rows of a file, and tells the fate of each in their order. Sent again, a row is stored once. */
  store: (rows: Row[], fileId: string) => Promise<RowFate[]>
  /** The outcome of rows with a problem; without it they were skipped like those that nobody wanted. */
  refused?: string
  done: (count: (outcome: string) => number) => Message
  failed: string
}

/** Rows that travel together: few enough for progress to be seen. */
const BATCH = 100

/** Does it with some at a time, and tells after each how far it is, from 0 to 1. */
async function inBatches<One>(
  all: readonly One[],
  send: (some: One[]) => Promise<unknown>,
  tell: (share: number) => void,
) {
  for (let sent = 0; sent < all.length; sent += BATCH) {
    tell(sent / all.length)
    await send(all.slice(sent, sent + BATCH))
  }
}

/** What a page that is loaded anew goes on with: it can't read the file again. */
interface Left<Row> {
  rows: Row[]
  unused: { columns: string[]; sheets: number }
  ticked: string[]
  fates?: [string, RowFate][]
  told: [string, RowFate][]
  fileId: string
}

/**
 * A list from a file: chosen, looked through, stored. `ChooseFile`, `ImportPreview` and `ImportOutcome` show the three
 * steps. After a failure on the way it can simply be stored again.
 */
export function useFileImport<Row extends ImportRow>(options: FileImportOptions<Row>) {
  const left = useLeft<Left<Row>>('import')
  const [rows, setRows] = useState(left?.rows)
  const [unused, setUnused] = useState(left?.unused ?? { columns: [], sheets: 0 })
  const [ticked, setTicked] = useState<ReadonlySet<string>>(new Set(left?.ticked))
  const [fates, setFates] = useState<ReadonlyMap<string, RowFate> | undefined>(
    left?.fates && new Map(left.fates),
  )
  const [share, setShare] = useState(0)
  /** Rows whose fate is known already: after a failure on the way only the others are sent. */
  const told = useRef(new Map(left?.told))
  const fileId = useRef(left?.fileId ?? '')
  useLeaving(
    'import',
    () =>
      rows && {
        rows,
        unused,
        ticked: [...ticked],
        fates: fates && [...fates],
        told: [...told.current],
        fileId: fileId.current,
      },
  )

  const chosen = (rows ?? []).filter(({ id, problem }) => !problem && ticked.has(id))

  const [readFile, isReading] = useWrite(
    async (file: File) => {
      const { lines, otherSheets } = await readTableFile(file, options.countHeadings)
      const { rows: read, unused } = await options.read(lines)
      const isWanted = options.isWanted ?? (() => true)
      told.current = new Map()
      fileId.current = randomId()
      setTicked(new Set(read.filter((row) => !row.problem && isWanted(row)).map(({ id }) => id)))
      setRows(read)
      setUnused({ columns: unused, sheets: otherSheets })
      return read
    },
    { done: options.found, failed: options.failedReading },
  )

  const [store, isStoring] = useWrite(
    async () => {
      const fates = told.current
      const left = chosen.filter(({ id }) => !fates.has(id))
      const storeBatch = async (batch: Row[]) => {
        for (const [index, fate] of (await options.store(batch, fileId.current)).entries())
          fates.set(batch[index]?.id ?? '', fate)
      }
      await inBatches(left, storeBatch, (share) => setShare(1 - ((1 - share) * left.length) / chosen.length))
      const all = (rows ?? []).map(({ id, problem = null }) => {
        const outcome = (problem && options.refused) || 'skipped'
        return [id, fates.get(id) ?? { outcome, reason: problem }] as const
      })
      setFates(new Map(all))
      return all.map(([, fate]) => fate)
    },
    {
      done: (all) => options.done((outcome) => all.filter((fate) => fate.outcome === outcome).length),
      failed: options.failed,
      reloads: [lastImportKey(options.clubId)],
    },
  )

  useUnsavedWork(isStoring)

  function reset() {
    setRows(undefined)
    setFates(undefined)
  }

  return {
    step: fates ? ('outcome' as const) : rows ? ('preview' as const) : ('choose' as const),
    rows: rows ?? [],
    /** The headings of columns that nothing is taken from, and how many sheets are left out. */
    unused,
    selection: [ticked, setTicked] as const,
    chosen,
    /** Says whom rows mean. */
    choosePeople(choices: [row: Row, id: string][]) {
      setRows(choosePeople(rows ?? [], choices))
      setTicked(new Set([...ticked, ...choices.map(([{ id }]) => id)]))
    },
    fates: fates ?? new Map<string, RowFate>(),
    readFile,
    isReading,
    store,
    isStoring,
    /** How far storing has come, from 0 to 1. */
    share,
    reset,
    clubId: options.clubId,
  }
}

export type FileImport<Row extends ImportRow> = ReturnType<typeof useFileImport<Row>>
