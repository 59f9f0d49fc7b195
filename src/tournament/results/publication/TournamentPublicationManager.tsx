/*
 * Puts the publication page together: export and file check at the top, then the active
 * tournaments and, if there are any, the archived ones. The search text filters the given
 * tournaments first, and the result is split by archive state. Both lists draw their rows with the
 * same actions object, so writes and their busy state are kept in one place. Exporting is limited
 * to a club if one is given; checking a file is not.
 */
import { Button, FileButton, Stack } from '@mantine/core'
import type { QueryKey } from '@tanstack/react-query'
import { Download, FileCheck, Trophy } from 'lucide-react'
import { useRef, useState } from 'react'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { isFound } from '@/ui/lists/search.ts'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { useExportCheck, usePublication, useTournamentExport } from './actions.ts'
import { PublishedTournament } from './PublishedTournament.tsx'
import type { PublishableTournament } from './publication.ts'

interface TournamentPublicationManagerProps {
  tournaments: readonly PublishableTournament[]
  /** Exports this club's data only. */
  clubId?: string
  /** Otherwise he who looks at them changes only his own. */
  canChangeAll?: boolean
  /** Lists to read again that don't follow the tournaments by themselves. */
  reloads?: readonly QueryKey[]
}

/** From so many on they are looked for by name. */
const MANY = 15

/** Which tournaments the site shows, and a copy of their data. */
export function TournamentPublicationManager(props: TournamentPublicationManagerProps) {
  // By default every row may be changed and `is_own` isn't consulted. With `canChangeAll` false, a
  // tournament whose `is_own` is null or missing counts as somebody else's and can only be
  // published.
  const { tournaments, clubId, canChangeAll = true, reloads } = props
  const [searched, setSearched] = useState('')
  const actions = usePublication(reloads)
  const [exportTournamentData, isExporting] = useTournamentExport(clubId)
  const [importTournamentData] = useExportCheck()
  // FileButton puts its reset function in here; it is null until the button has mounted.
  const forgetFile = useRef<() => void>(null)
  // The file is null when nothing was chosen. The reset doesn't wait for the check, which already
  // holds the File object.
  const check = (file: File | null) => {
    if (file) importTournamentData(file)
    // So that the same file can be chosen again.
    forgetFile.current?.()
  }
  const found = tournaments.filter(({ name }) => isFound(searched, name))
  // A null `is_archived` counts as active, so each tournament found lands in exactly one of the
  // two lists.
  const active = found.filter(({ is_archived }) => !is_archived)
  const archived = found.filter(({ is_archived }) => is_archived)
  // Called as a plain function, not used as a component: a component defined in here would be a
  // new type on each render and its rows would be mounted anew.
  const list = (rows: PublishableTournament[]) => (
    <RowList rows={rows}>
      {(tournament) => (
        <PublishedTournament
          key={tournament.id}
          tournament={tournament}
          canChange={canChangeAll || Boolean(tournament.is_own)}
          actions={actions}
        />
      )}
    </RowList>
  )
  // The search field depends on the number of all tournaments, not of those found, so it doesn't
  // vanish while somebody types. It appears from 16 on; 15 are still shown without it.
  return (
    <Stack component="section" gap="lg">
      <SectionHeading
        level={1}
        title="Управление публикацией"
        caption="Управляйте видимостью турниров и синхронизацией с базой данных"
      >
        <Button
          variant="default"
          leftSection={<Download size={18} />}
          disabled={isExporting}
          onClick={exportTournamentData}
        >
          {isExporting ? 'Экспорт...' : 'Экспорт'}
        </Button>
        <FileButton accept=".json" resetRef={forgetFile} onChange={check}>
          {(button) => (
            <Button {...button} variant="default" leftSection={<FileCheck size={18} />}>
              Проверить файл
            </Button>
          )}
        </FileButton>
      </SectionHeading>
      {tournaments.length > MANY && (
        <SearchField
          label="Поиск турнира"
          placeholder="Поиск турнира..."
          value={searched}
          onChange={setSearched}
        />
      )}
      <SectionHeading level={3} title="Активные турниры" />
      {active.length ? list(active) : <EmptyState icon={Trophy} title="Нет активных турниров" />}
      {archived.length > 0 && (
        <>
          <SectionHeading level={3} title="Архив турниров" />
          {list(archived)}
        </>
      )}
    </Stack>
  )
}
