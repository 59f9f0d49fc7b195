import { useLocation } from 'react-router'
import { signInAddress } from './next-page.ts'

/** The sign-in page, which leads back to the page that is open now. */
export function useSignInAddress(way?: Parameters<typeof signInAddress>[1]): string {
  const { pathname, search } = useLocation()
  return signInAddress(pathname + search, way)
}
