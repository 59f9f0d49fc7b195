import { Anchor } from '@mantine/core'
import { ArrowRight } from 'lucide-react'
import type { ClubAppScope, ClubAppTab } from '../scope.ts'

/** Beside a heading: leads to the tab with the rest. */
export const ShowAll = ({ tab, openTab }: Pick<ClubAppScope, 'openTab'> & { tab: ClubAppTab }) => (
  <Anchor component="button" onClick={() => openTab.open(tab)}>
    Все <ArrowRight size={16} aria-hidden />
  </Anchor>
)
