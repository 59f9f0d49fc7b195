/*
 * Takes a club's roster from a table file into the club: a button opens a dialog that walks
 * through choosing the file, a preview of its rows and the outcome. One state from useFileImport
 * holds the step and the rows throughout. Reading goes from lines through readRoster to
 * findPlayers, whose answers matchRoster joins to the rows; storing maps the rows with toStored
 * and sends them in one backend call. The preview's columns, groups and counts rest on the same
 * two row fields, `problem` and `known`.
 */
import { Alert, Badge, Button, Stack, Text } from '@mantine/core'
import { FileUp } from 'lucide-react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { ChooseFile } from '@/core/import/ChooseFile.tsx'
import { FateSwitch } from '@/core/import/FateSwitch.tsx'
import { ImportOutcome } from '@/core/import/ImportOutcome.tsx'
import { ImportPreview } from '@/core/import/ImportPreview.tsx'
import { type RowFate, useFileImport } from '@/core/import/use-file-import.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import { describeKnown, findPlayers } from '@/player/search/recognition.ts'
import { ChosenPerson, WhoInRow } from '@/player/search/WhoIsIt.tsx'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { useDialog } from '@/ui/dialogs/use-dialog.ts'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import type { Column } from '@/ui/tables/data-table.ts'
import { counted, formatNumber, PLAYERS } from '@/ui/text/format.ts'
import { normalizeTelegramUsername } from './contacts.ts'
import type { ToldFigures } from './new-player.ts'
import {
  countRosterHeadings,
  matchRoster,
  type RosterRow,
  readRoster,
  toSought,
  toStored,
} from './roster-import.ts'

/** Brings a whole roster into the club. */
export function ClubPlayersImport({ clubId, disabled }: { clubId: string; disabled: boolean }) {
  const dialog = useDialog('roster')
  return (
    <>
      <Button
        variant="default"
        leftSection={<FileUp size={18} />}
        disabled={disabled}
        onClick={() => dialog.open()}
      >
        Импорт из Excel
      </Button>
      <EditorDialog opened={dialog.isOpen} onClose={dialog.close} title="Импорт из Excel" size="64rem">
        <Stack px="lg" pb="lg" gap="md">
          <RosterImport clubId={clubId} onClose={dialog.close} />
        </Stack>
      </EditorDialog>
    </>
  )
}

/**
 * Forms after 1, 2 and 5: «1 ошибка», «2 ошибки», «5 ошибок». The order matters.
 */
const ERRORS = ['ошибка', 'ошибки', 'ошибок'] as const

/**
 * Known to the platform isn't enough: `known` may also be somebody from outside this club, and
 * then this is false.
 */
const isMember = ({ known }: RosterRow) => Boolean(known?.is_member)

function useRosterImport(clubId: string) {
  return useFileImport<RosterRow>({
    clubId,
    countHeadings: countRosterHeadings,
    async read(lines) {
      const roster = readRoster(lines)
      // Has to come before the next check: without a heading line readRoster finds no name column
      // either, and an empty file would be reported as one that lacks it.
      if (lines.length < 2) throw new Refused('Файл пустой')
      if (!roster) throw new Refused("Не найдена колонка 'Покерный ник' или 'Имя'. Скачайте шаблон.")
      // matchRoster deals the answers out by position to rows without a problem, so this filter
      // and the order must stay the same as there. With rows 2, 3 and 4, where 3 has a problem,
      // the second answer belongs to row 4.
      const sought = roster.rows.filter(({ problem }) => !problem).map(toSought)
      const found = await findPlayers(clubId, sought)
      return { rows: matchRoster(roster.rows, found), unused: roster.unused }
    },
    found: (rows) => `Найдено ${counted(rows.length, PLAYERS)}`,
    failedReading: 'Ошибка чтения файла',
    // False for members, whose stored figures toStored would replace with those of the file; true
    // for new people and for those known only outside the club.
    isWanted: (row) => !isMember(row),
    async store(rows, p_import) {
      const wish = { p_clan_id: clubId, p_people: rows.map(toStored), p_import }
      // The cast by way of `unknown` switches off type checking of the answer, so a change in what
      // the backend function returns won't show up here as a type error.
      return (await unwrap(backendClient.rpc('import_club_players', wish))) as unknown as RowFate[]
    },
    refused: 'error',
    done: (count) =>
      `Импорт: ${count('imported')} добавлено, ${count('skipped')} пропущено, ${counted(count('error'), ERRORS)}`,
    failed: 'Импорт прервался',
  })
}

/**
 * Telegram goes before phone, and phone before email; a dash stands where the row has none of
 * them.
 */
function findContact({ player }: RosterRow): string {
  const telegram = normalizeTelegramUsername(player.telegram_username)
  if (!telegram) return player.phone || player.email || '—'
  return /^\d+$/.test(telegram) ? `Telegram ${telegram}` : `@${telegram}`
}

/** What will become of a row, or why it can't be imported. */
function Fate({ row }: { row: RosterRow }) {
  // The order of the checks counts: a problem hides whom the row was matched with, and below the
  // second check `known` is sure to be there.
  const { id, problem, known, player } = row
  if (problem) return <Text c="danger.4">{problem}</Text>
  if (!known) return <Badge color="live">Новый</Badge>
  // The stored name appears only where it differs from the one in the file; an equal name gives
  // `false`, which the filter drops along with empty descriptions.
  const about = [known.name !== player.name && known.name, describeKnown(known)].filter(Boolean).join(' · ')
  return (
    <div>
      {isMember(row) ? <FateSwitch id={id} wanted="Обновить" /> : <Badge>Найден</Badge>}
      {about && (
        <Text size="sm" c="dimmed">
          {about}
        </Text>
      )}
      {isMember(row) && <ChosenPerson row={row} />}
    </div>
  )
}

/** Of a member only those figures change that the file tells. */
function figureColumn(
  id: keyof ToldFigures,
  heading: string,
  figure: (player: RosterRow['player']) => number,
): Column<RosterRow> {
  // Shows what toStored will do: a figure that the file doesn't tell is left out for a member. In
  // a file without ratings a member gets undefined here, a newcomer the starting rating.
  const value = (row: RosterRow) => (isMember(row) && !row.told[id] ? undefined : figure(row.player))
  return {
    id,
    heading,
    value,
    isFigure: true,
    // Compared with undefined, not tested for truth, so that a zero that the file does tell is
    // shown as a zero and not as a dash.
    cell(row) {
      const told = value(row)
      return told === undefined ? '—' : formatNumber(told)
    },
  }
}

const COLUMNS: Column<RosterRow>[] = [
  { id: 'name', heading: 'Покерный ник', value: ({ player }) => player.name || '—' },
  {
    id: 'contact',
    heading: 'Контакт',
    value: findContact,
    // A number in two lines is hard to compare.
    cell: (row) => <span style={{ whiteSpace: 'nowrap' }}>{findContact(row)}</span>,
  },
  figureColumn('games', 'Турниры', ({ games_played }) => games_played),
  figureColumn('wins', 'Победы', ({ wins }) => wins),
  figureColumn('top3', 'Топ-3', ({ top3 }) => top3),
  figureColumn('rating', 'ELO', ({ elo_rating }) => elo_rating),
  {
    id: 'status',
    heading: 'Статус',
    // The note on a shared contact gives way to a problem, but what couldn't be read is named in
    // either case, since those cells fell back to empty or starting values.
    cell: (row) => (
      <>
        <Fate row={row} />
        {row.shares && !row.problem && (
          <Text size="sm" c="dimmed">
            Тот же контакт, что в строке {row.shares}
          </Text>
        )}
        {row.unread.length > 0 && (
          <Text size="sm" c="dimmed">
            Не прочитано: {row.unread.join(', ')}
          </Text>
        )}
      </>
    ),
  },
]

/**
 * Each row fits exactly one of these tests. A row with a problem that was matched with nobody
 * counts among the new ones.
 */
const GROUPS = [
  ['Новые', ({ known }: RosterRow) => !known],
  ['Найденные', (row: RosterRow) => Boolean(row.known) && !isMember(row)],
  ['Уже в клубе', isMember],
] as const

const nameOf = ({ player }: RosterRow) => player.name

function RosterImport({ clubId, onClose }: { clubId: string; onClose: () => void }) {
  const roster = useRosterImport(clubId)
  // The module that makes the template is imported on the click, so nobody loads it just by
  // opening the dialog.
  const [downloadTemplate] = useWrite(
    async () => (await import('./roster-template.ts')).downloadPlayersImportTemplate(),
    { failed: 'Не удалось создать шаблон' },
  )
  switch (roster.step) {
    case 'choose':
      return (
        <ChooseFile
          from={roster}
          invitation="Загрузите Excel-файл"
          template="Скачать шаблон"
          onTemplate={downloadTemplate}
        >
          Обязательная колонка: <strong>Покерный ник</strong>. Дополнительно: Телефон, Telegram, Email,
          Турниры, Победы, Топ-3, Рейтинг
        </ChooseFile>
      )
    case 'preview': {
      // Rows with a problem stay out of both notices. Of five matched rows, one with a problem and
      // three of members, the notices say 3 and 1.
      const found = roster.rows.filter((row) => !row.problem && row.known)
      const members = found.filter(isMember).length
      const known = found.length - members
      return (
        <>
          <SectionHeading level={3} title={`Предпросмотр (${counted(roster.rows.length, PLAYERS)})`} />
          {members > 0 && (
            <Alert color="warning">
              {counted(members, PLAYERS)} уже в клубе. Выберите действие для каждого.
            </Alert>
          )}
          {known > 0 && (
            <Alert color="live">
              Найдено в глобальной базе: {known}. Если кто-то из них другой человек, скажите об этом в меню
              его строки.
            </Alert>
          )}
          <ImportPreview
            from={roster}
            columns={COLUMNS}
            groups={GROUPS}
            searchedBy={({ player }) => [player.name, player.phone, player.email, player.telegram_username]}
            who={(row) => <WhoInRow row={row} name={row.player.name} onChoose={roster.choosePeople} />}
            back="Назад"
            action="Импортировать"
          />
        </>
      )
    }
    // The three keys are the fates that the closing message counts as well; a renamed one has to
    // change in both places.
    case 'outcome':
      return (
        <>
          <SectionHeading level={3} title="Результат импорта" />
          <ImportOutcome
            from={roster}
            outcomes={[
              ['Импортировано', 'imported'],
              ['Пропущено', 'skipped'],
              ['Ошибок', 'error'],
            ]}
            refusedTitle="Ошибки"
            name={nameOf}
            action="Закрыть"
            onAction={onClose}
          />
        </>
      )
  }
}
