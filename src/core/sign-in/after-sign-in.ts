import type { Site } from '../site/site.ts'

/** The first of these addresses that this site has a screen for, else its front page. */
export const firstScreen = ({ hasScreen }: Site, ...paths: (string | false | null | undefined)[]) =>
  paths.find((path) => path && hasScreen(path)) || '/'

export const clubPage = (clubId: string | null | undefined) => clubId && `/club/${clubId}`

/** Where people go on who didn't come for anything in particular. */
export const homeAfterSignIn = (site: Site) => firstScreen(site, '/club-admin')
