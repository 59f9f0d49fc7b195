import { useEffect } from 'react'
import type { ClubRecord } from '@/club/club.ts'
import { describeClubPage } from '@/club/page-head.ts'
import { writeHead } from '@/core/seo/document-head.ts'
import { useAuth } from '@/core/session/session.tsx'
import { useSite } from '@/core/site/site.ts'
import { appOf } from './app-manifest.ts'
import { useClubSeo } from './seo/queries.ts'
import { useDynamicManifest } from './use-dynamic-manifest.ts'

/** Tells the browser about a club's page what the server told whoever asked for it. */
export function ClubHead({ club }: { club: ClubRecord }) {
  const { mode, isClubSite } = useSite()
  const { user } = useAuth()
  const { data: seo, isPending } = useClubSeo(club.id)
  const appName = useDynamicManifest(appOf(club, isClubSite))
  // To its players a club is an app: its name stands in the window.
  const title = user && !seo?.meta_title ? appName : undefined
  useEffect(() => {
    if (isPending) return
    const head = describeClubPage(club, seo, { mode, origin: location.origin })
    writeHead({ ...head, title: title ?? head.title })
  }, [club, seo, isPending, mode, title])
  return null
}
