import { type ComponentType, createContext, type PropsWithChildren, use, useEffect, useState } from 'react'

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
    piece.fetch().then((fetched) => {
      piece.fetched = fetched
      setShown(() => fetched)
    }, whenMissing)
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
