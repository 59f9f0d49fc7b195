import { Stack } from '@mantine/core'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { ClubLogoField } from './ClubLogoField.tsx'
import type { ContentSectionProps } from './sections.ts'

export default function ClubLogoSection({ club }: ContentSectionProps) {
  return (
    <Stack gap="lg" maw="26rem">
      <SectionHeading
        title="Логотип клуба"
        caption="Отображается в хедере Mini App и на странице «О клубе»"
      />
      <ClubLogoField club={club} />
    </Stack>
  )
}
