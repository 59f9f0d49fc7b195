/*
 * Puts a heading over a group of tournaments and leaves the drawing of the group to a function
 * passed as the child. An empty list gives nothing at all, so the heading never stands alone.
 */
import { Badge, Stack } from '@mantine/core'
import { Calendar } from 'lucide-react'
import type { ReactNode } from 'react'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import type { ListedTournament } from '../../queries.ts'
import classes from './Satellites.module.css'

interface SatelliteSectionProps {
  list: ListedTournament[]
  /**
   * Chooses the heading only; the list isn't filtered by it, so the caller must pass matching
   * tournaments.
   */
  isLive?: boolean
  /**
   * Called with the same list, and only when it has something in it.
   */
  children: (list: ListedTournament[]) => ReactNode
}

/** The tournaments that are played or can be entered; nothing without any. */
export const SatelliteSection = ({ list, isLive, children }: SatelliteSectionProps) =>
  list.length > 0 && (
    <Stack component="section" gap="md">
      <SectionHeading
        title={
          isLive ? (
            <>
              <LiveDot /> Идут сейчас <Badge color="live">LIVE</Badge>
            </>
          ) : (
            <>
              <Calendar className={classes.mark} size={20} aria-hidden /> Регистрация открыта
            </>
          )
        }
      />
      {children(list)}
    </Stack>
  )
