import { useLocation, useNavigate } from 'react-router'

export interface Picture {
  id: string
  url: string
  title?: string | null
  /** What is to be seen, for those who can't; otherwise the title. */
  alt?: string | null
  /** One more line, shown with the enlarged picture. */
  text?: string | null
  /** Singles it out among the others. */
  mark?: string
}

/**
 * The picture that a `PictureViewer` shows. It stands in the history of the page, so that Back closes it. Where a
 * page has several sets of pictures, each has a name of its own.
 */
export function useOpenPicture(set = 'pictures') {
  const { state, ...address } = useLocation()
  const navigate = useNavigate()
  const index: number | undefined = state?.[set]
  return {
    index,
    open: (index: number) =>
      navigate(address, {
        state: { ...state, [set]: index, depth: (state?.depth ?? 0) + 1 },
        preventScrollReset: true,
      }),
    close: () => {
      if (index !== undefined) navigate(-1)
    },
  }
}
