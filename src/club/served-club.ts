import type { Tables } from '../core/backend/database.types.ts'
import type { StoredHead } from '../core/seo/page-head.ts'

/** How the club's owner has worded its page himself. */
interface ClubSeo extends StoredHead {
  favicon_url: string | null
  robots_directives: string | null
  schema_markup: unknown
}

/** What a visitor sees before he signs in. */
interface ClubDoor {
  photo: string | null
  address: string | null
}

/**
 * What anybody with its address may know of a club; a hidden one has no door to be seen. The server sends it along with
 * the club's page.
 */
export type ClubRecord = Omit<Tables<'clans'>, 'owner_id'> & {
  clan_seo: ClubSeo | null
  door?: ClubDoor | null
}

export const clubKey = (clubId: string) => ['club', clubId, 'record']

/** How `open_club` is asked for the club that a host belongs to. */
export const clubOfHost = (subdomain: string | null, customDomain: string | null) =>
  subdomain ? { p_subdomain: subdomain } : { p_custom_domain: customDomain ?? '' }

export const hostKey = (host: ReturnType<typeof clubOfHost>) => ['club-domain', host]
