/** What everybody may know of a club. The server reads it for the club's page, which is drawn with it at once. */
export const CLUB_COLUMNS =
  'id, name, description, logo_url, emblem_id, primary_color, secondary_color, total_rating, is_public, subdomain, custom_domain, require_legal_consent, city, latitude, longitude'

export const clubKey = (clubId: string) => ['club', clubId, 'record']

/** Finds the club that a host belongs to. */
export const hostCondition = (subdomain: string | null, customDomain: string | null) =>
  subdomain
    ? `subdomain=eq.${encodeURIComponent(subdomain)}`
    : `custom_domain=eq.${encodeURIComponent(customDomain ?? '')}&custom_domain_verified=eq.true`

export const hostKey = (condition: string) => ['club-domain', condition]
