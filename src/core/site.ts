import { createContext, use } from 'react'
import type { SiteMode } from './site-mode.ts'

export interface Site {
  /** Fixed for the page's life, like its routes: a local address may lose its parameter on the way. */
  mode: SiteMode
  /** Whether an address leads to a screen here. Navigation offers nothing else. */
  hasScreen(path: string): boolean
}

const SiteContext = createContext<Site | null>(null)

export const SiteProvider = SiteContext.Provider

export function useSite(): Site {
  const site = use(SiteContext)
  if (!site) throw new Error('useSite is used outside SiteProvider')
  return site
}
