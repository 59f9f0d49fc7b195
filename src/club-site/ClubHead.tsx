import { useQuery } from '@tanstack/react-query'
import { useEffect } from 'react'
import type { ClubRecord } from '@/club/club.ts'
import { CLUB_SEO_COLUMNS, describeClubPage } from '@/club/page-head.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { writeHead } from '@/core/seo/document-head.ts'
import { useSite } from '@/core/site/site.ts'

/** Tells the browser about a club's page what the server told whoever asked for it. */
export function ClubHead({ club }: { club: ClubRecord }) {
  const { mode, isClubSite } = useSite()
  const { data: seo, isPending } = useQuery({
    queryKey: ['club', club.id, 'seo'],
    async queryFn() {
      const { data, error } = await backendClient
        .from('clan_seo')
        .select(CLUB_SEO_COLUMNS)
        .eq('clan_id', club.id)
        .maybeSingle()
      if (error) throw error
      return data
    },
  })
  useEffect(() => {
    if (isPending) return
    const address = new URL(isClubSite ? '/' : `/club/${club.id}`, location.origin).href
    writeHead(describeClubPage(club, seo, { mode, address }))
  }, [club, seo, isPending, mode, isClubSite])
  return null
}
