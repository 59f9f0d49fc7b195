/**
 * Where a save names what was seen, so that nobody's change is overwritten, a second press may come before the first is on the
 * screen. It builds on what was saved here, and isn't refused as if somebody else had been quicker.
 */
export function ownSaves<Seen extends object>() {
  const later = new WeakMap<Seen, Seen>()
  /** What has become of it from here. */
  const latestOf = (seen: Seen): Seen => {
    const next = later.get(seen)
    return next ? latestOf(next) : seen
  }
  return {
    latestOf,
    note(seen: Seen, saved: Seen) {
      later.set(seen, saved)
    },
    /** It was refused. */
    forget(seen: Seen) {
      later.delete(seen)
    },
  }
}
