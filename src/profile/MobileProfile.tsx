import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { Blocks } from './blocks/Blocks.tsx'
import type { ArrangementProps } from './blocks/block.ts'

/** The profile as one column of cards. */
export const MobileProfile = ({ head, notice, blocks, shown }: ArrangementProps) => (
  <PublicPage width="player" head={head}>
    {notice}
    <Blocks blocks={blocks.phone} shown={shown} />
  </PublicPage>
)
