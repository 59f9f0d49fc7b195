/*
 * Sums up the player's family on a card and opens the full dialog when pressed. Whether the dialog
 * is open is kept in the address under `family` and not in local state, so the card writes the
 * clan's id there and compares it on the next render.
 */
import { Text } from '@mantine/core'
import { Crown } from 'lucide-react'
import { useInAddress } from '@/core/site/in-address.ts'
import { ClanEmblem } from '@/player/family/ClanEmblem.tsx'
import { getFamilyPower, MOST_MEMBERS } from '@/player/family/family.ts'
import type { Clan } from '@/player/family/queries.ts'
import type { ClanSystem } from '@/player/family/use-clan-system.ts'
import { formatRps } from '@/tournament/record/money.ts'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { ClanRoleBadge } from './ClanRoleBadge.tsx'
import { FamilyDialog } from './FamilyDialog.tsx'

/** The family at a glance; a press shows who belongs to it. */
export function FamilyCard({ system, clan }: { system: ClanSystem; clan: Clan }) {
  // Holds a clan id rather than a yes or no: an address that names another clan leaves this dialog
  // closed.
  const dialog = useInAddress('family')
  // The dialog stands beside the card, not inside it. React events bubble up the component tree,
  // so a press within a nested dialog would also reach the card's onClick. Without a membership
  // record the badge falls back to the role 'don'.
  return (
    <>
      <Card
        title={
          <>
            {clan.name} {system.isHead && <Crown size={18} color="var(--warning)" aria-label="Глава семьи" />}
          </>
        }
        caption={
          <>
            <ClanRoleBadge role={system.myMembership?.hierarchy_role ?? 'don'} />
            {clan.description && (
              <Text mt="xs" lineClamp={2}>
                {clan.description}
              </Text>
            )}
          </>
        }
        actions={<ClanEmblem emblemId={clan.emblem_id} sealId={clan.seal_id} showName={false} />}
        onClick={() => dialog.open(clan.id)}
      >
        <Figures
          isPlain
          items={[
            ['Членов', `${system.members.length}/${MOST_MEMBERS}`],
            ['Рейтинг', formatRps(clan.total_rating)],
            ['Сила Семьи', `${getFamilyPower(clan.total_rating)}%`],
          ]}
        />
      </Card>
      <FamilyDialog system={system} clan={clan} opened={dialog.value === clan.id} onClose={dialog.close} />
    </>
  )
}
