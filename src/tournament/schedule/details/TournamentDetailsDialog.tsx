/*
 * Shows one tournament in a dialog, full screen on a phone. The caller runs the query and passes
 * it in; when it succeeds without a tournament, the id goes to `PastTournament`, which looks again
 * on its own. Otherwise the details load blind levels and description separately, so the main
 * facts don't wait for them, and the entry button sits in a footer outside the stack of facts.
 */
import { Anchor, Badge, Group, Stack, Text } from '@mantine/core'
import { Link } from 'react-router'
import { ClubAddress } from '@/club/ClubAddress.tsx'
import { useNow } from '@/core/device/use-now.ts'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { Facts } from '@/ui/figures/Facts.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, formatDate, formatRubles, formatTime, formatWeekday } from '@/ui/text/format.ts'
import { TypedText } from '@/ui/text/TypedText.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { resolveTournamentBackground } from '../../record/backgrounds.ts'
import { addonFee, lastAddonLevel, lastReentryLevel, reentryFee } from '../../record/fields.ts'
import { formatName } from '../../record/formats.ts'
import { TournamentStatusBadge } from '../../record/TournamentStatusBadge.tsx'
import { useBlindLevels } from '../../structures/queries.ts'
import { EntryButton } from '../cards/EntryButton.tsx'
import { FieldBar } from '../cards/FieldBar.tsx'
import { fewPlaces, formatField, PLACES, priceFigures, startFacts } from '../facts.ts'
import { type ListedTournament, useDescription, type useLinkedTournament } from '../queries.ts'
import { BlindStructure } from './BlindStructure.tsx'
import { PastTournament } from './PastTournament.tsx'
import classes from './TournamentDetailsDialog.module.css'

/**
 * Overrides the eight rows that `BlindStructure` shows by default.
 */
const SHOWN_LEVELS = 6
const FEW_PLACES = 5

interface TournamentDetailsDialogProps {
  /**
   * Kept beside the query because a query that finds nothing has no tournament to take an id from.
   */
  id: string
  query: ReturnType<typeof useLinkedTournament>
  /** On the club's own pages. */
  hidesClub?: boolean
  opened: boolean
  onClose: () => void
}

/** All that a player asks before he enters, with the way in always in sight. */
export function TournamentDetailsDialog(props: TournamentDetailsDialogProps) {
  const { id, query, hidesClub, opened, onClose } = props
  const isPhone = useScreen('phone')
  return (
    <Modal
      opened={opened}
      onClose={onClose}
      title={query.data?.name}
      size="lg"
      fullScreen={isPhone}
      classNames={{ body: classes.body, content: classes.content }}
    >
      <QueryState query={query} failed="Не удалось загрузить турнир">
        {(tournament) =>
          tournament ? (
            <TournamentDetails tournament={tournament} hidesClub={hidesClub} />
          ) : (
            <PastTournament id={id} onClose={onClose} />
          )
        }
      </QueryState>
    </Modal>
  )
}

interface TournamentDetailsProps extends Pick<TournamentDetailsDialogProps, 'hidesClub'> {
  tournament: ListedTournament
}

/**
 * Mounted once a tournament is there, so its hooks can use the id without a check.
 */
function TournamentDetails({ tournament, hidesClub }: TournamentDetailsProps) {
  const now = useNow()
  // Until the levels arrive the list is empty, and the table is left out rather than drawn without
  // rows.
  const { data: levels = [] } = useBlindLevels(tournament.id)
  const { data: description } = useDescription(tournament.id)
  const { status, start_time, tournament_format: format, club } = tournament
  // Just the tournament's own picture: there is no fallback by format here, and without one the
  // image is omitted.
  const picture = resolveTournamentBackground(tournament.background_image_url)
  // Takes the countdown as the last of the facts, where the slide takes it as the third, so their
  // order in `startFacts` matters to both.
  const countdown = startFacts(tournament, now).at(-1)
  const left = fewPlaces(tournament, FEW_PLACES)
  // `Re-entry` is filtered out of the prices because `Options` lists it below. The match is on the
  // label text, so renaming it in `priceFigures` would make the fee appear twice.
  return (
    <>
      <Stack gap="lg" className={classes.details}>
        {picture && <img className={classes.picture} src={picture} alt="" />}
        <Group gap="sm">
          <TournamentStatusBadge status={status}>
            {status === 'running' ? 'Идёт игра' : undefined}
          </TournamentStatusBadge>
          <Badge variant="default">{formatName(format)}</Badge>
          {club && !hidesClub && (
            <Anchor component={Link} to={`/club/${club.id}`}>
              {club.name}
            </Anchor>
          )}
        </Group>
        {club?.address && <ClubAddress address={club.address} />}
        {description && (
          <Text>
            <TypedText>{description}</TypedText>
          </Text>
        )}
        <Figures
          items={[
            [
              `Дата: ${formatDate(start_time)} (${formatWeekday(start_time)})`,
              formatTime(start_time),
              countdown,
            ],
            ['Участники', formatField(tournament), left && `Осталось ${counted(left, PLACES)}`],
          ]}
        />
        <FieldBar tournament={tournament} />
        <Figures items={priceFigures(tournament).filter(([label]) => label !== 'Re-entry')} />
        <Options tournament={tournament} />
        {levels.length > 0 && (
          <BlindStructure levels={levels} current={tournament.current_level} shown={SHOWN_LEVELS} />
        )}
      </Stack>
      <footer className={classes.footer}>
        <EntryButton tournament={tournament} offersToCancel />
      </footer>
    </>
  )
}

/** What else is sold, and until when. */
function Options({ tournament }: { tournament: ListedTournament }) {
  // The re-entry fee decides about the whole card: when it is zero, nothing below is worked out
  // and the add-on lines don't appear either.
  const again = reentryFee(tournament)
  if (!again) return null
  const more = addonFee(tournament)
  const lastReentry = lastReentryLevel(tournament)
  const lastAddon = lastAddonLevel(tournament)
  // An explicit start level wins. Without one, or with 0, add-ons begin right after the last
  // re-entry level: 6 gives 7. With no re-entry level either, they begin at 1.
  const firstAddon = tournament.additional_start_level || (lastReentry ? lastReentry + 1 : 1)
  // With a first level of 7, a last of 8 and doubling enabled, this reads «Ур. 7–8 (x2)».
  const addonLevels = `Ур. ${firstAddon}–${lastAddon}${tournament.additional_x2_enabled ? ' (x2)' : ''}`
  // A level or fee of zero turns its value into `false`, and the filter below drops that line,
  // label included. The range built above is therefore shown just when there is a last add-on
  // level.
  const facts: [string, string | false][] = [
    ['Re-entry', formatRubles(again)],
    ['Re-entry до', lastReentry > 0 && `Ур. ${lastReentry}`],
    ['Add-on', more > 0 && formatRubles(more)],
    ['Addon', lastAddon > 0 && addonLevels],
  ]
  return (
    <Card title="Дополнительные опции">
      <Facts items={facts.filter(([, value]) => value)} />
    </Card>
  )
}
