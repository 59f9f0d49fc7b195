import { useNavigate } from 'react-router'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { mayGo, PLACE_LOCK } from '@/ui/dialogs/unsaved-work.ts'
import { useAuth } from './session.tsx'

/** Whoever signs out does so in all windows of this browser, and in one of them he may sit at a table. */
async function mayLeaveOthers() {
  const locks = await navigator.locks?.query().catch(() => undefined)
  const place = locks?.held?.find(({ name }) => name?.startsWith(PLACE_LOCK))?.name
  return !place || confirm(JSON.parse(place.slice(PLACE_LOCK.length)))
}

/** Signs out and leads to the front page: what is open may be for nobody else. */
export function useLeave() {
  const { signOut } = useAuth()
  const navigate = useNavigate()
  return async () => {
    if ((await mayGo()) && (await mayLeaveOthers())) await signOut(() => navigate('/', { replace: true }))
  }
}
