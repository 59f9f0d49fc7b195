import { ActionIcon, Group } from '@mantine/core'
import { ArrowLeft } from 'lucide-react'
import { SectionHeading, type SectionHeadingProps } from '@/ui/surfaces/SectionHeading.tsx'
import type { ClubAppScope } from '../scope.ts'

type TabHeadingProps = Pick<ClubAppScope, 'openTab'> & Pick<SectionHeadingProps, 'title' | 'caption'>

/** The title of a tab that has no button in the phone's bar: beside it, the way back. */
export const TabHeading = ({ openTab, ...heading }: TabHeadingProps) => (
  <Group gap="sm" wrap="nowrap">
    <ActionIcon variant="default" aria-label="На главную" onClick={() => openTab.open('home')}>
      <ArrowLeft size={20} />
    </ActionIcon>
    <SectionHeading level={1} {...heading} />
  </Group>
)
