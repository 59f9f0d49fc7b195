import { useEffect } from 'react'
import type { ClubRecord } from '@/club/club.ts'
import { describeClubPage } from '@/club/page-head.ts'
import { writeHead } from '@/core/seo/document-head.ts'
import { useSite } from '@/core/site/site.ts'
import { useClubSeo } from './seo/queries.ts'

/** Tells the browser about a club's page what the server told whoever asked for it. */
export function ClubHead({ club }: { club: ClubRecord }) {
  const { mode, isClubSite } = useSite()
  const { data: seo, isPending } = useClubSeo(club.id)
  useEffect(() => {
    if (isPending) return
    const address = new URL(isClubSite ? '/' : `/club/${club.id}`, location.origin).href
    writeHead(describeClubPage(club, seo, { mode, address }))
  }, [club, seo, isPending, mode, isClubSite])
  return null
}
