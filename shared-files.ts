import { fileURLToPath } from 'node:url'
import { normalizePath, type Rolldown } from 'vite'

type Sources = Rolldown.ChunkingContext

/** The tables of the screens that somebody may see first. */
const TABLES = ['src/app/routes.ts', 'src/club-app/tabs.ts'].map((file) =>
  normalizePath(fileURLToPath(new URL(file, import.meta.url))),
)
const STAFF_ROOMS = /\/src\/(admin|club-admin|tournament)\//

/** The source files that a screen can't be seen without or, with `isLater`, all that it ever fetches. */
function findFiles(screen: string, sources: Sources, isLater: boolean): Set<string> {
  const files = new Set([screen])
  for (const file of files) {
    const { importedIds = [], dynamicallyImportedIds = [] } = sources.getModuleInfo(file) ?? {}
    for (const id of isLater ? [...importedIds, ...dynamicallyImportedIds] : importedIds)
      if (id.includes('/src/')) files.add(id)
  }
  return files
}

/** For each source file that visitors ever load, how many of their screens can't be seen without it. */
let visitorsFiles: Map<string, number> | undefined

function countScreens(file: string, sources: Sources): number | undefined {
  if (!visitorsFiles) {
    visitorsFiles = new Map()
    for (const screen of TABLES.flatMap(
      (table) => sources.getModuleInfo(table)?.dynamicallyImportedIds ?? [],
    )) {
      if (STAFF_ROOMS.test(screen)) continue
      const atOnce = findFiles(screen, sources, false)
      for (const id of findFiles(screen, sources, true))
        visitorsFiles.set(id, (visitorsFiles.get(id) ?? 0) + Number(atOnce.has(id)))
    }
  }
  return visitorsFiles.get(file)
}

/** Light pieces of the kit that most others are made of. */
const KIT_BASICS =
  /@mantine\/core\/esm\/(core|utils\/In\w+|components\/(Group|Progress|Stack))\/|use-uncontrolled|CheckIcon|AccordionChevron/

/** Half as heavy as all the rest of a page: whatever needs them is fetched when it is opened. */
const KIT_DIALOGS =
  /@floating-ui|@mantine\/core\/esm\/components\/(Combobox|Drawer|Menu|Modal|Popover|ScrollArea|Select|Tooltip)/

function nameVisitorsFile(id: string, sources: Sources) {
  if (KIT_BASICS.test(id)) return 'page'
  const screens = countScreens(id, sources) ?? 0
  if (/\/src\/core\/(forms|sign-in)\//.test(id)) return screens ? 'sign-in' : null
  return screens >= 4 ? 'page' : null
}

function nameLaterFile(id: string, sources: Sources) {
  const screens = countScreens(id, sources)
  if (screens === undefined) return 'staff'
  return screens ? null : 'later'
}

/**
 * Left alone, the bundler makes a file of every icon and control that two screens share, and a panel fetches over a
 * hundred of them. A part belongs to the first group that takes it, together with what it imports, so that visitors
 * load nothing that only dialogs or staff need.
 */
export const sharedFiles: Rolldown.CodeSplittingGroup[] = [
  { name: 'start', tags: ['$initial'], priority: 4 },
  { name: nameVisitorsFile, debugName: 'page', minShareCount: 2, priority: 3 },
  { name: 'dialogs', test: KIT_DIALOGS, minShareCount: 2, priority: 2 },
  {
    name: nameLaterFile,
    debugName: 'later',
    test: /\/src\//,
    minShareCount: 4,
    includeDependenciesRecursively: false,
    priority: 1,
  },
  {
    name: 'icons',
    test: /lucide-react/,
    minShareCount: 2,
    entriesAware: true,
    entriesAwareMergeThreshold: 5000,
  },
]
