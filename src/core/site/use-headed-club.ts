import { useNavigate } from 'react-router'
import { mayGo } from '@/ui/dialogs/unsaved-work.ts'
import { failureText, Refused } from '../writing/write.ts'
import { useSite } from './site.ts'
import { getSiteAddress } from './site-mode.ts'

/** Whoever heads a club can't be deleted before it: where that is the reason, the refusal leads to the club's settings. */
export function useHeadedClub(): (error: unknown) => unknown {
  const { hasScreen } = useSite()
  const navigate = useNavigate()
  return (error) => {
    const [, club] = /"headed_club": "([^"]+)"/.exec((error as { details?: string }).details ?? '') ?? []
    if (!club) return error
    const panel = `/club-admin?club=${club}&tab=settings`
    const open = async () => {
      if (!hasScreen('/club-admin')) location.assign(getSiteAddress('platform', panel, location))
      else if (await mayGo()) navigate(panel)
    }
    return new Refused(failureText(error), { label: 'Открыть клуб', accept: open })
  }
}
