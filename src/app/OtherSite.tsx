import { type ReactNode, useEffect } from 'react'
import { useLocation } from 'react-router'
import { getPlatformAddress } from '@/core/site/own-address.ts'
import { useSite } from '@/core/site/site.ts'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { isForPlatform } from './other-site.ts'

interface OtherSiteProps {
  /** Whose host it is. */
  clubId?: string
  /** What this site shows at addresses without a screen. */
  children: ReactNode
}

/** Leads on to the platform where an address is meant for it. */
export function OtherSite({ clubId, children }: OtherSiteProps) {
  const { mode, isClubSite } = useSite()
  const { pathname, search } = useLocation()
  const leadsOn = isForPlatform(isClubSite ? 'club' : mode, pathname, clubId)
  useEffect(() => {
    if (leadsOn) location.replace(getPlatformAddress(pathname + search))
  }, [leadsOn, pathname, search])
  return leadsOn ? <WaitingState full /> : children
}
