/*
 * Reads a club's SEO texts through openClub but writes them straight to the clan_seo table. Saving
 * reloads nothing by itself, so the caller has to refresh clubSeoKey.
 */
import { useQuery } from '@tanstack/react-query'
import { openClub } from '@/club/club.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Json, TablesInsert } from '@/core/backend/database.types.ts'
import { changedRows } from '@/core/writing/write.ts'
import { type ClubSeoValues, DEFAULT_CLUB_SEO } from './texts.ts'

export const clubSeoKey = (clubId: string) => ['club', clubId, 'seo']

/** What the owner has worded for search engines and messengers; null while he hasn't. */
export const useClubSeo = (clubId: string) =>
  useQuery({
    queryKey: clubSeoKey(clubId),
    // The ?? null matters: TanStack Query treats undefined from a query function as an error.
    queryFn: async () => (await openClub(clubId))?.clan_seo ?? null,
  })

/** An empty text leaves the wording to the application. */
export function saveClubSeo(clubId: string, changes: Partial<ClubSeoValues>) {
  const { schema_markup, ...texts } = changes
  const row: TablesInsert<'clan_seo'> = { clan_id: clubId }
  // Texts are trimmed and blanks become null, so '  ' clears a title, while blank robots become
  // 'index, follow'.
  for (const [name, value] of Object.entries(texts) as [keyof typeof texts, string][])
    row[name] = value.trim() || (name === 'robots_directives' ? DEFAULT_CLUB_SEO[name] : null)
  // Undefined means unchanged and leaves the column out; null is a real value that clears the
  // markup.
  if (schema_markup !== undefined) row.schema_markup = schema_markup as Json
  return changedRows(backendClient.from('clan_seo').upsert(row, { onConflict: 'clan_id' }))
}
