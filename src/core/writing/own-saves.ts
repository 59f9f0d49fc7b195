/**
 * Where a save names what was seen, so that nobody's change is overwritten, a second press may come before the first is on the
 * screen. It builds on what was saved here, and isn't refused as if somebody else had been quicker.
 */
export function ownSaves<Seen extends object>() {
  const saves = new WeakMap<Seen, Seen>()
  /** What has become of it from here. */
  const latestOf = (seen: Seen): Seen => {
    const saved = saves.get(seen)
    return saved ? latestOf(saved) : seen
  }
  return {
    latestOf,
    /** What the next save has made of it. */
    nextOf: (seen: Seen) => saves.get(seen),
    note(seen: Seen, saved: Seen) {
      saves.set(seen, saved)
    },
    /** It was refused. */
    forget(seen: Seen) {
      saves.delete(seen)
    },
  }
}
