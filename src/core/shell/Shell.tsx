import type { ReactNode } from 'react'
import { MobileBottomNav } from './phone/MobileBottomNav.tsx'
import classes from './Shell.module.css'
import { AppSidebar } from './sidebar/AppSidebar.tsx'

/** The sidebar on wide screens and the floating bar on narrow ones, around a page. */
export function Shell({ children }: { children: ReactNode }) {
  return (
    <>
      <div className={classes.row}>
        <AppSidebar />
        <div className={classes.content}>{children}</div>
      </div>
      <MobileBottomNav />
    </>
  )
}
