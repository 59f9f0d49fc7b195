import { useHotkeys } from '@mantine/hooks'

/** What can still be done about something, mostly about what was just done here. */
interface WayBack {
  /** Whether it takes a deed back. */
  isUndo?: boolean
  /** Missing while the deed is on its way: then it is taken back as soon as its answer is there. */
  accept?: () => void
  isWanted?: boolean
  /** Begins the way back from it, where the person has pressed for that. */
  begin?: (accept: () => void) => void
  keepPlace?: () => WayBack['begin']
}

/**
 * Nobody has taken them yet; those of deeds in the order of their presses, the latest last. They outlive a toast that had to make
 * room for the next one.
 */
let ways: readonly WayBack[] = []
/** Whose answer is being told right now. */
let told: WayBack | undefined

const close = (way: WayBack) => {
  const isOpen = ways.includes(way)
  ways = ways.filter((other) => other !== way)
  return isOpen
}

/** Offers something until the result is called, which answers false when it was over already. */
export function openWay(accept: () => void, isUndo?: boolean): () => boolean {
  const way = told ?? {}
  Object.assign(way, { accept, isUndo })
  if (!told) ways = [...ways, way]
  told = undefined
  return () => close(way)
}

/**
 * Somebody has pressed. Who sees at once that it was a slip takes back this deed, and not the one before it, though it hasn't been
 * answered yet: `keepPlace` remembers when he pressed for that. `tell` says how it ended, with the way back if there is one.
 */
export function noteDeed(keepPlace?: WayBack['keepPlace']) {
  const deed: WayBack = { isUndo: true, keepPlace }
  ways = [...ways, deed]
  return {
    isOnItsWay: () => ways.includes(deed) && !deed.accept,
    end(tell: () => void) {
      told = deed
      tell()
      told = undefined
      if (!deed.accept) close(deed)
      const accept = () => deed.isWanted && deed.isUndo && deed.accept?.()
      if (deed.begin) deed.begin(accept)
      else accept()
    },
  }
}

/** A toast is gone before Tab has reached its button, so Ctrl+Z takes back one deed after another, the latest first. */
export function undoLatest() {
  const latest = ways.findLast(({ isUndo, isWanted }) => isUndo && !isWanted)
  if (latest?.accept) latest.accept()
  else if (latest) Object.assign(latest, { isWanted: true, begin: latest.keepPlace?.() })
}

export const useUndoKey = () =>
  useHotkeys([['mod+Z', ({ repeat }) => repeat || undoLatest(), { usePhysicalKeys: true }]])
