import { useNavigate } from 'react-router'
import { mayLeave } from '@/ui/dialogs/unsaved-work.ts'
import { getStoredSession } from '../backend/stored-session.ts'
import { useAuth } from './session.tsx'

/** Signs out and leads to the front page: what is open may be for nobody else. */
export function useLeave() {
  const { signOut } = useAuth()
  const navigate = useNavigate()
  return async () => {
    if (!(await mayLeave())) return
    await signOut()
    // Who still has changes waiting on the device was asked, and may have stayed.
    if (!getStoredSession()) navigate('/', { replace: true })
  }
}
