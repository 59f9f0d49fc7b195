import { type ComponentType, createContext, type PropsWithChildren, use, useEffect, useState } from 'react'
import { notePress, whenAtRest } from '../dialogs/hands.ts'

interface Piece<Props> {
  fetch: () => Promise<ComponentType<Props>>
  fetched?: ComponentType<Props>
}

const doWithout = () => {}

/** What happens where a piece can't be fetched: a page does without an ornament, but somebody has pressed for a dialog. */
export const WhenMissing = createContext(doWithout)

/**
 * A piece that a page can do without, fetched when it is first shown. Until it is there, and where it can't be fetched, only
 * what it wraps is drawn; shown once more, it is asked for again.
 */
export function optional<Props extends object>(
  fetch: Piece<Props>['fetch'],
): ComponentType<PropsWithChildren<Props>> {
  const piece: Piece<Props> = { fetch }
  return (props) => <Optional piece={piece} props={props} />
}

function Optional<Props extends object>({
  piece,
  props,
}: {
  piece: Piece<Props>
  props: PropsWithChildren<Props>
}) {
  const [Shown, setShown] = useState(() => piece.fetched)
  const whenMissing = use(WhenMissing)
  useEffect(() => {
    if (Shown) return
    const isPressedFor = whenMissing !== doWithout
    const hasCome = notePress()
    const fetch = async () => {
      piece.fetched ??= await piece.fetch()
      // A dialog doesn't come down between two presses.
      if (isPressedFor) await whenAtRest()
      setShown(() => piece.fetched)
    }
    fetch().catch(whenMissing).finally(hasCome)
  }, [piece, Shown, whenMissing])
  // Its own ornaments are ornaments.
  return Shown ? (
    <WhenMissing value={doWithout}>
      <Shown {...props} />
    </WhenMissing>
  ) : (
    props.children
  )
}
