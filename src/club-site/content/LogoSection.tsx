/*
 * Fits the logo field to the props of a content section.
 */
import { ClubLogoField } from './ClubLogoField.tsx'
import type { ContentSectionProps } from './sections.ts'

export default function ClubLogoSection({ club }: ContentSectionProps) {
  return <ClubLogoField club={club} />
}
