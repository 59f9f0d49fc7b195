import { ArrowRight } from 'lucide-react'
import type { ReactNode } from 'react'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { PressArea, type Pressable } from '@/ui/surfaces/PressArea.tsx'
import classes from './LiveStrip.module.css'

interface LiveStripProps extends Pressable {
  /** What is being played. */
  children: ReactNode
  /** What a press does, where there is room to say it. */
  action?: string
}

/** Above everything else on a page: play is on right now. */
export const LiveStrip = ({ children, action, ...press }: LiveStripProps) => (
  <div className={classes.strip}>
    <LiveDot /> <b>LIVE</b>
    <span className={classes.names}>
      <PressArea {...press}>
        <span>{children}</span>
      </PressArea>
    </span>
    {action} <ArrowRight size={18} aria-hidden />
  </div>
)
