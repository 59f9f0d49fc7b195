import { type ComponentType, createContext, use } from 'react'
import type { LazyScreen } from './lazy-screen.tsx'
import type { SiteMode } from './site-mode.ts'

/** What a page load opens: the platform, the portal, or the site of one club on a host of its own. */
export type SiteKind = SiteMode | 'club'

/** One row says everything about an address. */
export interface Address {
  path: string
  /** The name of its component. */
  screen: string
  sites: readonly SiteKind[]
  /** Who may open it: everybody, if nobody is named. A screen that depends on a role in a club asks for it itself. */
  access?: 'player' | 'administrator'
  /** The screen brings a frame of its own; around all others stands the site's navigation. */
  isFullScreen?: true
}

export interface AppRoute extends Address {
  Screen: LazyScreen
}

export interface Site {
  /** Fixed for the page's life, like its routes: a local address may lose its parameter on the way. */
  mode: SiteMode
  isClubSite: boolean
  /** Whose site it is, once that is known. */
  club?: { id: string; name: string; logo_url: string | null }
  /** The row that an address leads to; none where it leads to no screen. */
  findRoute(path: string): AppRoute | undefined
  /** Whether the page there has no navigation of the site around it, also where only another site has a screen. */
  isFullScreen(path: string): boolean
  /** Whether an address leads to a screen here. Links are shown to nothing else. */
  hasScreen(path: string): boolean
  /** What a header shows beside its links to somebody who is signed in: invitations, his profile, the way out. */
  OwnTools: ComponentType
}

const SiteContext = createContext<Site | null>(null)

export const SiteProvider = SiteContext.Provider

export function useSite(): Site {
  const site = use(SiteContext)
  if (!site) throw new Error('useSite is used outside SiteProvider')
  return site
}
