import { Alert, Badge, Button, Stack, Text } from '@mantine/core'
import { FileSpreadsheet } from 'lucide-react'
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
import { matchRoster, type RosterRow, readRoster, toSought, toStored } from './roster-import.ts'

/** Brings a whole roster into the club. */
export function ClubPlayersImport({ clubId, disabled }: { clubId: string; disabled: boolean }) {
  const dialog = useDialog()
  return (
    <>
      <Button
        variant="default"
        leftSection={<FileSpreadsheet size={18} />}
        disabled={disabled}
        onClick={() => dialog.open()}
      >
        Excel
      </Button>
      <EditorDialog opened={dialog.isOpen} onClose={dialog.close} title="Импорт из Excel" size="64rem">
        <Stack px="lg" pb="lg" gap="md">
          <RosterImport clubId={clubId} onClose={dialog.close} />
        </Stack>
      </EditorDialog>
    </>
  )
}

const ERRORS = ['ошибка', 'ошибки', 'ошибок'] as const

const isMember = ({ known }: RosterRow) => Boolean(known?.is_member)

const useRosterImport = (clubId: string) =>
  useFileImport<RosterRow>({
    async read(lines) {
      const rows = readRoster(lines)
      if (lines.length < 2) throw new Refused('Файл пустой')
      if (!rows) throw new Refused("Не найдена колонка 'Покерный ник' или 'Имя'. Скачайте шаблон.")
      const sought = rows.filter(({ problem }) => !problem).map(toSought)
      return matchRoster(rows, sought.length ? await findPlayers(clubId, sought) : [])
    },
    found: (rows) => `Найдено ${counted(rows.length, PLAYERS)}`,
    failedReading: 'Ошибка чтения файла',
    isWanted: (row) => !isMember(row),
    store: async (rows) => {
      const wish = { p_clan_id: clubId, p_people: rows.map(toStored) }
      return (await unwrap(backendClient.rpc('import_club_players', wish))) as unknown as RowFate[]
    },
    refused: 'error',
    done: (count) =>
      `Импорт: ${count('imported')} добавлено, ${count('skipped')} пропущено, ${counted(count('error'), ERRORS)}`,
    failed: 'Импорт прервался',
  })

const findContact = ({ player: { telegram_username, phone, email } }: RosterRow) =>
  telegram_username ? `@${normalizeTelegramUsername(telegram_username)}` : phone || email || '—'

const COLUMNS: Column<RosterRow>[] = [
  { id: 'name', heading: 'Покерный ник', value: ({ player }) => player.name || '—' },
  {
    id: 'contact',
    heading: 'Контакт',
    value: findContact,
    // A number in two lines is hard to compare.
    cell: (row) => <span style={{ whiteSpace: 'nowrap' }}>{findContact(row)}</span>,
  },
  { id: 'games', heading: 'Турниры', isFigure: true, value: ({ player }) => player.games_played },
  { id: 'wins', heading: 'Победы', isFigure: true, value: ({ player }) => player.wins },
  { id: 'top3', heading: 'Топ-3', isFigure: true, value: ({ player }) => player.top3 },
  {
    id: 'rating',
    heading: 'ELO',
    isFigure: true,
    value: ({ player }) => player.elo_rating,
    cell: ({ player }) => formatNumber(player.elo_rating),
  },
  {
    id: 'status',
    heading: 'Статус',
    cell(row) {
      if (row.problem) return <Text c="danger.4">{row.problem}</Text>
      if (isMember(row))
        return (
          <>
            <FateSwitch id={row.id} wanted="Обновить" />
            <ChosenPerson row={row} />
          </>
        )
      return row.known ? (
        <div>
          <Badge>Найден</Badge>
          <Text size="sm" c="dimmed">
            {[row.known.name !== row.player.name && row.known.name, describeKnown(row.known)]
              .filter(Boolean)
              .join(' · ')}
          </Text>
        </div>
      ) : (
        <Badge color="live">Новый</Badge>
      )
    },
  },
]

const GROUPS = [
  ['Новые', ({ known }: RosterRow) => !known],
  ['Найденные', (row: RosterRow) => Boolean(row.known) && !isMember(row)],
  ['Уже в клубе', isMember],
] as const

const nameOf = ({ player }: RosterRow) => player.name

function RosterImport({ clubId, onClose }: { clubId: string; onClose: () => void }) {
  const roster = useRosterImport(clubId)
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
