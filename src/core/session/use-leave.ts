import { useNavigate } from 'react-router'
import { mayLeave } from '@/ui/dialogs/unsaved-work.ts'
import { useAuth } from './session.tsx'

/** Signs out and leads to the front page: what is open may be for nobody else. */
export function useLeave() {
  const { signOut } = useAuth()
  const navigate = useNavigate()
  return async () => {
    if (await mayLeave()) await signOut(() => navigate('/', { replace: true }))
  }
}
