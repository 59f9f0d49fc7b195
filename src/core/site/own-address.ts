import { signInAddress } from '../sign-in/next-page.ts'
import { getSiteAddress, localParameter } from './site-mode.ts'

const STAND_INS = ['mode', 'subdomain', 'custom_domain']

/** What stood in for the host when this page was loaded; the addresses of its links don't know about it. */
const loadedWith = STAND_INS.flatMap((name): [string, string][] => {
  const value = localParameter(location, name)
  return value ? [[name, value]] : []
})

/** A page of this site as letters and other services link to it, and as a reload finds it again. */
export function getOwnAddress(page: string): string {
  const address = new URL(page, location.origin)
  for (const [name, value] of loadedWith) address.searchParams.set(name, value)
  return address.href
}

/** A page of the platform as it is reached from here. */
export function getPlatformAddress(page: string): string {
  const address = new URL(getSiteAddress('platform', page, location), location.origin)
  for (const name of STAND_INS) address.searchParams.delete(name)
  return address.href
}

/**
 * The same for somebody who is known here, and has to be there: a host knows only who has signed in on it, and would take him for
 * a guest.
 */
export const knownOnPlatform = (page: string) => getSiteAddress('platform', signInAddress(page), location)

/** The platform as it is reached from here, for those who read of it in a picture, a message or a QR code. */
export const platformHere = new URL(getSiteAddress('platform', '/', location), location.origin)
