import { useSite } from '../site/site.ts'
import { useAuth } from './session.tsx'

/** Whether an address leads to a screen here that opens for this person. Navigation offers nothing else. */
export function useMayOpen(): (path: string) => boolean {
  const { findRoute, hasScreen } = useSite()
  const { isAuthenticated, isAdmin } = useAuth()
  return (path) => {
    const access = findRoute(path)?.access
    return hasScreen(path) && (!access || (access === 'administrator' ? isAdmin : isAuthenticated))
  }
}
