import { useHotkeys } from '@mantine/hooks'

/**
 * What toasts offer and nobody has taken, the latest last, and whether it takes a deed back. It outlives a toast that had
 * to make room for the next one.
 */
export const openOffers = new Map<() => void, boolean | undefined>()

/** A toast is gone before Tab has reached its button, so Ctrl+Z takes back one deed after another, the latest first. */
export const useUndoKey = () =>
  useHotkeys([
    [
      'mod+Z',
      ({ repeat }) => {
        const [undo] = [...openOffers].findLast(([, isUndo]) => isUndo) ?? []
        if (!repeat) undo?.()
      },
      { usePhysicalKeys: true },
    ],
  ])
