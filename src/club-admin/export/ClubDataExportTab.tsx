/*
 * Offers the selected tournament's lists as CSV files, under a few figures about it. The entries
 * and the club's members are both read first; the entries then get the members' ratings and go on
 * to `Exports`. A file's rows are built only when its button is pressed. With no tournament
 * selected, `NoTournaments` is shown instead.
 */
import { Button, SimpleGrid, Stack, Text } from '@mantine/core'
import { Armchair, Coins, ListOrdered, type LucideIcon, Trophy } from 'lucide-react'
import { type ClubMember, clubMembersQuery } from '@/club/members.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { downloadCsv } from '@/core/files/csv.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { sum } from '@/core/sum.ts'
import { useApart } from '@/player/search/use-apart.ts'
import { calculateRpsPool, formatRps } from '@/tournament/record/money.ts'
import { usePointsPerRouble } from '@/tournament/record/points-rate.ts'
import type { Tournament } from '@/tournament/record/queries.ts'
import { type Entry, useEntries } from '@/tournament/seating/queries.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { Figures } from '@/ui/figures/Figures.tsx'
import { useOpenClub } from '../club-context.tsx'
import { NoTournaments } from '../NoTournaments.tsx'
import type { ClubTournamentPanel } from '../with-tournaments.tsx'
import { EXPORTS, type Export, exportName } from './exports.ts'

/** A tournament's lists as files for spreadsheets. */
export default function ClubDataExportTab({ selectedTournament, openTab }: ClubTournamentPanel) {
  const { club } = useOpenClub()
  // Both reads stand before the early return, because React needs the same hooks in the same order
  // at each render. So the id may still be undefined here.
  const registrations = useEntries(selectedTournament?.id)
  const members = useLiveQuery(clubMembersQuery(club.id))
  if (!selectedTournament) return <NoTournaments openTab={openTab} />
  // Neither list is treated as empty, so `Exports` is drawn for a tournament without entries too
  // and decides for each button whether it can be pressed.
  return (
    <QueryState query={registrations} isEmpty={() => false}>
      {(entries) => (
        <QueryState query={members} isEmpty={() => false}>
          {(members) => <Exports tournament={selectedTournament} entries={rateInClub(entries, members)} />}
        </QueryState>
      )}
    </QueryState>
  )
}

/** With the ratings that they have in the club, which is where the file may be imported again. */
function rateInClub(entries: Entry[], members: readonly ClubMember[]): Entry[] {
  // An entry rated 1200 whose player has 1450 in the club goes out with 1450. Somebody who is not
  // among the members, or has no rating there, keeps the entry's own.
  const ratings = new Map(members.map(({ id, elo_rating }) => [id, elo_rating]))
  // Copies are made, because the entries belong to the query's cache and must not be changed in
  // place. An entry without a player stays without one.
  return entries.map((entry) => ({
    ...entry,
    player: entry.player && {
      ...entry.player,
      elo_rating: ratings.get(entry.player_id) ?? entry.player.elo_rating,
    },
  }))
}

/**
 * A new kind of export does not compile until it has an icon here.
 */
const ICONS: Record<Export['kind'], LucideIcon> = {
  registrations: ListOrdered,
  results: Trophy,
  seating: Armchair,
  financial: Coins,
}

function Exports({ tournament, entries }: { tournament: Tournament; entries: Entry[] }) {
  // An entry without a player gives an empty array, which `flatMap` drops, so only real players
  // are passed.
  const apart = useApart(
    tournament.clan_id,
    entries.flatMap(({ player }) => player ?? []),
  )
  // The columns are the keys of the first row, so the rows of one export must share their keys.
  // Without rows there is no header to take, and the export's own message appears in place of a
  // file.
  const save = ({ kind, rows, done, nothing }: Export) => {
    const written = rows(tournament, entries, apart)
    const [first] = written
    if (!first) return toast.error(nothing)
    downloadCsv(written, Object.keys(first), exportName(tournament, kind, new Date(backendNow())))
    toast.success(done)
  }
  // A hook is called within this line, so it must stay at the top level of the component, outside
  // conditions and `save`.
  const pool = calculateRpsPool(tournament, entries, usePointsPerRouble(tournament))
  // Missing counts are taken as 0: an entry with 2 re-entries and 1 additional set adds 3.
  const bought = entries.map(({ reentries, additional_sets }) => (reentries ?? 0) + (additional_sets ?? 0))
  return (
    <Stack gap="lg">
      <Figures
        items={[
          ['Регистраций', entries.length],
          ['Активных', entries.filter(({ status }) => status === 'playing').length],
          ['Доп. входов', sum(bought)],
          ['Призовой', formatRps(pool)],
        ]}
      />
      <SimpleGrid cols={{ base: 1, sm: 2, xl: 4 }}>
        {EXPORTS.map((one) => {
          const Icon = ICONS[one.kind]
          // The other two stay enabled without entries; if they yield no rows, `save` says so.
          const needsEntries = one.kind === 'registrations' || one.kind === 'financial'
          return (
            <Button
              key={one.kind}
              size="lg"
              variant="default"
              leftSection={<Icon size={20} />}
              disabled={needsEntries && !entries.length}
              onClick={() => save(one)}
            >
              {one.label}
            </Button>
          )
        })}
      </SimpleGrid>
      <Text size="sm" c="dimmed">
        Файлы экспортируются в формате CSV (Excel, Google Sheets)
      </Text>
    </Stack>
  )
}
