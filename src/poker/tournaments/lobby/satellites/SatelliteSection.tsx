import { Stack } from '@mantine/core'
import type { ReactNode } from 'react'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import type { ListedTournament } from '../../queries.ts'

interface SatelliteSectionProps {
  list: ListedTournament[]
  isLive?: boolean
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
              <LiveDot /> Идут сейчас
            </>
          ) : (
            'Регистрация открыта'
          )
        }
      />
      {children(list)}
    </Stack>
  )
