import { useLocation } from 'react-router'
import { signInAddress } from './next-page.ts'

/** The sign-in page, which leads back to the page that is open now. */
export function useSignInAddress(): string {
  const { pathname, search } = useLocation()
  return signInAddress(pathname + search)
}
