import { Stack } from '@mantine/core'
import type { ReactNode } from 'react'
import { SampleNotice } from '@/ui/feedback/SampleNotice.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'

interface DemonstrationProps {
  title: string
  caption: string
  /** Beside the title. */
  actions?: ReactNode
  children: ReactNode
}

/** The frame of a screen whose figures are invented and whose buttons change nothing but itself. */
export const Demonstration = ({ title, caption, actions, children }: DemonstrationProps) => (
  <Stack gap="lg">
    <SectionHeading level={1} title={title} caption={caption}>
      {actions}
    </SectionHeading>
    <SampleNotice>
      Экран показывает, как всё могло бы работать. Данные придуманы, изменения не сохраняются.
    </SampleNotice>
    {children}
  </Stack>
)

/** Answers a button: what would have happened, and that nothing was stored. */
export const showDone = (title: string, text: string) =>
  toast.info(title, `${text}. Это пример: ничего не сохранено`)
