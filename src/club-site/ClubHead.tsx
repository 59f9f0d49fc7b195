import { useEffect } from 'react'
import type { ClubRecord } from '@/club/club.ts'
import { describeClubPage } from '@/club/page-head.ts'
import { writeHead } from '@/core/seo/document-head.ts'
import { useAuth } from '@/core/session/session.tsx'
import { useSite } from '@/core/site/site.ts'
import { appOf } from './app-manifest.ts'
import { useDynamicManifest } from './use-dynamic-manifest.ts'

/** Keeps the title, description and manifest of a club's page as the server has written them. */
export function ClubHead({ club }: { club: ClubRecord }) {
  const { mode, isClubSite } = useSite()
  const { user } = useAuth()
  const appName = useDynamicManifest(appOf(club, isClubSite))
  // To its players a club is an app: its name stands in the window.
  const title = user && !club.clan_seo?.meta_title ? appName : undefined
  useEffect(() => {
    const head = describeClubPage(club, { mode, origin: location.origin })
    writeHead({ ...head, title: title ?? head.title })
  }, [club, mode, title])
  return null
}
