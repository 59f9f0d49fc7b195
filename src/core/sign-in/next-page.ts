const SIGN_IN = '/auth'
/** Pages that only lead in: nobody wants to come back to them. */
const WAYS_IN = [SIGN_IN, '/reset-password', '/vk-callback']

/** Stands in for this site's host, whichever it is: an address that leaves it leads elsewhere. */
const SITE = 'https://site.invalid'

/**
 * A page of this site, as the browser writes its address; null for all that could lead elsewhere. Browsers take `\`
 * for a slash and drop line breaks, and two slashes begin the name of a host.
 */
export function ownPage(address: string | null | undefined): string | null {
  if (!address || !/^\/(?!\/)[^\\\p{Cc}]*$/u.test(address) || !URL.canParse(address, SITE)) return null
  const { origin, pathname, search, hash } = new URL(address, SITE)
  return origin === SITE && !pathname.startsWith('//') ? pathname + search + hash : null
}

export const pathOf = (address: string) => address.replace(/[?#].*/s, '')

const leadingTo = (path: string, next: string | null, way?: string) => {
  const query = String(new URLSearchParams({ ...(way && { way }), ...(next && { next }) }))
  return query ? `${path}?${query}` : path
}

/** The page that a way in was asked to lead back to. */
export function readNextPage(search: string): string | null {
  const next = ownPage(new URLSearchParams(search).get('next'))
  return next && !WAYS_IN.includes(pathOf(next)) ? next : null
}

/**
 * The sign-in page, which leads on to `next` whichever way somebody signs in:
 *
 *     <Button component={Link} to={signInAddress(`/tournaments?tournament=${id}`)}>Войти и записаться</Button>
 *
 * It is the same on every site, a club's own host too. For the page that is open, see `useSignInAddress`.
 * With `way` that way in is open at once.
 */
export function signInAddress(next?: string | null, way?: 'phone' | 'register'): string {
  const page = ownPage(next)
  if (page && WAYS_IN.includes(pathOf(page)))
    return signInAddress(readNextPage(new URL(page, SITE).search), way)
  // Nobody is led back to the front page: `homeAfterSignIn` knows a better one.
  return leadingTo(SIGN_IN, page === '/' ? null : page, way)
}

/** Where a password letter leads, and from there back to `next`. */
export const resetAddress = (next: string | null) => leadingTo('/reset-password', next)
