import { TemplatesTab } from '@/tournament/structures/TemplatesTab.tsx'
import type { ClubPanel } from './tabs.ts'

const ClubTemplatesTab = ({ clanId }: ClubPanel) => <TemplatesTab clanId={clanId} />

export default ClubTemplatesTab
