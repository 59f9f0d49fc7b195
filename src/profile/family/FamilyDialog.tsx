/*
 * Shows a family's strength, figures and members, with different actions for the head and for the
 * rest. Both the membership data and the actions come from the `system` object that the caller
 * passes in, so nothing is fetched here directly. The head can open the edit form, which saves
 * through system.updateClan; other members can leave after confirming. Member rows receive the
 * same `system` for their own use.
 */
import { Button, Progress, Stack, Text } from '@mantine/core'
import { Crown, LogOut, Pencil } from 'lucide-react'
import { sum } from '@/core/sum.ts'
import { ClanEmblem } from '@/player/family/ClanEmblem.tsx'
import { CLAN_ROLE_KEYS, CLAN_ROLES, getFamilyPower, MOST_MEMBERS } from '@/player/family/family.ts'
import type { Clan, FamilyMember } from '@/player/family/queries.ts'
import type { ClanSystem } from '@/player/family/use-clan-system.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { useDialog } from '@/ui/dialogs/use-dialog.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { StillRowList } from '@/ui/lists/StillRowList.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { ClanEditDialog } from './ClanEditDialog.tsx'
import { FamilyMemberRow } from './FamilyMemberRow.tsx'

interface FamilyDialogProps {
  system: ClanSystem
  clan: Clan
  opened: boolean
  onClose: () => void
}

/** Who belongs to the family, and what its head does about it. */
export const FamilyDialog = ({ opened, onClose, ...family }: FamilyDialogProps) => (
  <Modal opened={opened} onClose={onClose} size="lg" title="Семья">
    <FamilyDetails {...family} />
  </Modal>
)

function FamilyDetails({ system, clan }: Pick<FamilyDialogProps, 'system' | 'clan'>) {
  // Controls the edit form that is mounted at the end of this content, and is separate from the
  // `opened` flag of the dialog around it.
  const editor = useDialog('family')
  const { isHead, members } = system
  // Used twice, as the printed percentage and as the bar's value, so the two can't disagree.
  // Mantine's bar is full at 100.
  const power = getFamilyPower(clan.total_rating)

  // Waits for the answer first; a refusal ends here with nothing changed. Leaving doesn't call
  // onClose, so what is shown afterwards depends on the new state of `system`.
  const leave = async () => {
    const isSure = await confirm({
      title: 'Покинуть клан?',
      text: `Вы уверены, что хотите покинуть "${clan.name}"?`,
      action: 'Покинуть',
      danger: true,
    })
    if (isSure) await system.leaveClan()
  }
  // Exactly one of the two sets of actions is shown, as both test isHead: the head gets the edit
  // button but none for leaving. ClanEditDialog calls onOpenChange only with false, which is why
  // editor.close can be passed directly; it would close on true as well.
  return (
    <Stack gap="lg" pt="md">
      <SectionHeading
        title={clan.name}
        caption={
          <>
            {clan.description && `"${clan.description}"`}
            {isHead && (
              <Text c="warning" size="sm">
                <Crown size={14} aria-hidden /> Режим управления
              </Text>
            )}
          </>
        }
      >
        <ClanEmblem emblemId={clan.emblem_id} sealId={clan.seal_id} showName={false} />
      </SectionHeading>
      <div>
        <Text fw={700} mb="xs">
          Сила Семьи: {power}%
        </Text>
        <Progress value={power} color="warning" aria-label="Сила Семьи" />
      </div>
      <FamilyFigures clan={clan} members={members} />
      {isHead && (
        <>
          <Button variant="default" leftSection={<Pencil size={18} />} onClick={() => editor.open()}>
            Редактировать клан
          </Button>
          <Text c="dimmed" size="sm">
            Нажмите на карточку игрока в рейтинге, чтобы пригласить
          </Text>
        </>
      )}
      <SectionHeading level={3} title={`Члены семьи (${members.length})`} />
      {members.length ? (
        <StillRowList rows={members}>
          {(member, hasLeft) => (
            <FamilyMemberRow key={member.id} member={member} clan={clan} system={system} hasLeft={hasLeft} />
          )}
        </StillRowList>
      ) : (
        <EmptyState title="Нет участников" />
      )}
      {!isHead && (
        <Button variant="light" color="danger" leftSection={<LogOut size={18} />} onClick={leave}>
          Покинуть клан
        </Button>
      )}
      <ClanEditDialog
        clan={clan}
        open={editor.isOpen}
        onOpenChange={editor.close}
        onSave={system.updateClan}
      />
    </Stack>
  )
}

function FamilyFigures({ clan, members }: { clan: Clan; members: FamilyMember[] }) {
  // The average comes from the members' own ratings, while the RPS figure is the total stored with
  // the clan, so the two need not match. Ratings of 1200 and 1301 sum to 2501, halve to 1250.5 and
  // are shown rounded as 1251.
  const ratings = members.map(({ player }) => player.elo_rating)
  // An empty family shows an average of 0, since dividing by its length would give NaN. The
  // structure lists the roles in the order of CLAN_ROLE_KEYS, including those held by nobody; a
  // member whose role is not among the keys counts in the total but in no role.
  return (
    <>
      <Figures
        items={[
          ['Членов', `${members.length}/${MOST_MEMBERS}`],
          ['RPS', formatNumber(clan.total_rating)],
          ['Средний', formatNumber(ratings.length ? Math.round(sum(ratings) / ratings.length) : 0)],
          ['Мест', MOST_MEMBERS - members.length],
        ]}
      />
      <SectionHeading level={3} title="Структура Семьи" />
      <Figures
        isPlain
        items={CLAN_ROLE_KEYS.map((role) => [
          CLAN_ROLES[role].name,
          members.filter(({ hierarchy_role }) => hierarchy_role === role).length,
        ])}
      />
    </>
  )
}
