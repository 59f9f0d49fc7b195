import { type ComponentType, type PropsWithChildren, useEffect, useState } from 'react'

interface Piece<Props> {
  fetch: () => Promise<ComponentType<Props>>
  fetched?: ComponentType<Props>
}

/**
 * A piece that a page can do without, fetched when it is first shown. Until it is there, and where it can't be fetched, only
 * what it wraps is drawn; shown once more, it is asked for again.
 */
export function optional<Props extends object>(fetch: Piece<Props>['fetch']): ComponentType<Props> {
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
  useEffect(() => {
    if (Shown) return
    piece.fetch().then(
      (fetched) => {
        piece.fetched = fetched
        setShown(() => fetched)
      },
      () => {},
    )
  }, [piece, Shown])
  return Shown ? <Shown {...props} /> : props.children
}
