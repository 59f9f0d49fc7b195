import { fileURLToPath } from 'node:url'
import { normalizePath, type Rolldown } from 'vite'

type Sources = Rolldown.ChunkingContext

const ROUTES = normalizePath(fileURLToPath(new URL('src/app/routes.ts', import.meta.url)))
/** Hardly more than a form, and what most people see first: what these do without comes in a file of its own. */
const DOORS = /ClubMobileSite|AuthPage/
/** Whoever works or plays here comes again and again, and has most of it from the last time. */
const REGULARS = /\/src\/(admin|club-admin|poker|tournament)\//

/** For each source file the screens for visitors and players that can't be seen without it. */
let needed: Map<string, string[]> | undefined

function findScreens(file: string, sources: Sources): string[] {
  if (!needed) {
    needed = new Map()
    for (const screen of sources.getModuleInfo(ROUTES)?.dynamicallyImportedIds ?? []) {
      if (REGULARS.test(screen)) continue
      const files = new Set([screen])
      for (const id of files) {
        needed.set(id, [...(needed.get(id) ?? []), screen])
        for (const next of sources.getModuleInfo(id)?.importedIds ?? [])
          if (next.includes('/src/')) files.add(next)
      }
    }
  }
  return needed.get(file) ?? []
}

/** Light pieces of the kit that most others are made of. */
const KIT_BASICS =
  /@mantine\/core\/esm\/components\/(Anchor|Badge|Group|Stack)\/|color-functions\/lighten|use-(merged-ref|window-event)/

/** What is typed into, and searches a list. */
const KIT_INPUTS =
  /SearchField|filter-in-address|@mantine\/core\/esm\/components\/(Input|InputBase|TextInput)\//

/** Small things that both forms and dialogs are made of. */
const KIT_PARTS =
  /@mantine\/core\/esm\/(core|utils\/In\w+|components\/(Progress|VisuallyHidden))\/|tslib|use-uncontrolled|CheckIcon|(Accordion|Combobox)Chevron|get-parsed-combobox/

/** Half as heavy as all the rest of a page: whatever needs them is fetched when it is opened. */
const KIT_DIALOGS =
  /@floating-ui|@mantine\/core\/esm\/components\/(Combobox|Drawer|Menu|Modal|Popover|ScrollArea|Select|Tooltip)/

/** What many pages know about these, many others do without. */
const SUBJECTS = /\/src\/(player|tournament)\//

/** Half of those that need one of these need little else of its subject. */
const ALONE =
  /\/src\/(core\/(forms|sign-in)|profile|tournament\/seating)\/|own-(places|player)|PlayerAvatar|player\/clubs/

const isShared = (id: string, sources: Sources) => findScreens(id, sources).length >= 4 && !ALONE.test(id)

const isAtDoor = (id: string, sources: Sources) =>
  isShared(id, sources) && findScreens(id, sources).some((screen) => DOORS.test(screen))

/**
 * Left alone, the bundler makes a file of every control that two screens share, and a panel fetches dozens of them. Only
 * icons and other small parts come within each file that needs them. A part belongs to the first group that takes it,
 * together with what it imports, so that visitors load nothing that only dialogs or staff need.
 */
export const chunks: Rolldown.CodeSplittingGroup[] = [
  { name: 'start', tags: ['$initial'], priority: 4 },
  {
    name: (id, sources) => (KIT_BASICS.test(id) || isAtDoor(id, sources) ? 'page' : null),
    debugName: 'page',
    minShareCount: 2,
    priority: 3,
  },
  {
    name: (id, sources) => (isShared(id, sources) ? (SUBJECTS.exec(id)?.[1] ?? null) : null),
    debugName: 'subjects',
    minShareCount: 2,
    includeDependenciesRecursively: false,
    priority: 2.8,
  },
  { name: 'inputs', test: KIT_INPUTS, minShareCount: 2, priority: 2.7 },
  { name: 'controls', test: KIT_PARTS, minShareCount: 2, priority: 2.6 },
  { name: 'dialogs', test: KIT_DIALOGS, minShareCount: 2, priority: 2 },
  {
    name: (id, sources) => (findScreens(id, sources).length ? 'forms' : null),
    debugName: 'forms',
    test: /\/src\/core\/forms\//,
    minShareCount: 2,
    includeDependenciesRecursively: false,
    priority: 2,
  },
]
