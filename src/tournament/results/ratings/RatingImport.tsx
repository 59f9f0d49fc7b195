/*
 * Walks a file of ratings through three steps: choosing it, previewing its rows against known
 * players, and showing what came of them. `useRatingImport` holds the state, and each step's
 * component receives the whole of it as `from`. A row's `known` player decides most of the
 * preview: the matched player with the old rating and the change, or a new player who can be
 * created. `problem` takes precedence in the match column.
 */
import { Badge, Group, Text } from '@mantine/core'
import { saveCsv } from '@/core/files/csv.ts'
import { ChooseFile } from '@/core/import/ChooseFile.tsx'
import { FateSwitch } from '@/core/import/FateSwitch.tsx'
import { ImportOutcome } from '@/core/import/ImportOutcome.tsx'
import { ImportPreview } from '@/core/import/ImportPreview.tsx'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import type { KnownPlayer } from '@/player/search/recognition.ts'
import { ChosenPerson, WhoInRow } from '@/player/search/WhoIsIt.tsx'
import { PointsChange } from '@/ui/marks/PointsChange.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import type { Column } from '@/ui/tables/data-table.ts'
import { counted, formatNumber } from '@/ui/text/format.ts'
import { nameOf, RATING_IMPORT_TEMPLATE, type RatingImportRow } from './rating-import.ts'
import { useRatingImport } from './use-rating-import.ts'

/**
 * Typed as a `Record` over each way of matching, so a new one fails to compile until it has a
 * label. An exact and a similar name share theirs.
 */
const MATCHED_BY: Record<KnownPlayer['found_by'], string> = {
  username: '@username',
  telegram_id: 'TG ID',
  phone: 'Телефон',
  email: 'Email',
  name: 'По имени',
  alike: 'По имени',
}

/**
 * New rating less the current one: 1200 in the file against 1150 gives 50. Without a known player
 * there is nothing to compare, and the result isn't a number.
 */
const change = ({ rating, known }: RatingImportRow) => known && (rating ?? 0) - known.rating

const COLUMNS: Column<RatingImportRow>[] = [
  {
    id: 'file',
    heading: 'Из файла',
    // The identifier as it was read; the `@` is added only for display, and only if the contact is
    // a Telegram username.
    value: ({ identifier }) => identifier,
    cell: ({ identifier, contact, name }) => (
      <div>
        {contact.telegram_username ? `@${identifier}` : identifier || '—'}
        {name && name !== identifier && (
          <Text size="sm" c="dimmed">
            {name}
          </Text>
        )}
      </div>
    ),
  },
  {
    id: 'match',
    heading: 'Совпадение',
    // Carries the problem or the raw key of the match, not the label, so `name` and `alike` stay
    // distinct here though they look the same on screen.
    value: ({ problem, known }) => problem ?? known?.found_by ?? '',
    // Three cases in order: a problem is shown as text, a match as a badge, and a row with neither
    // gets a switch for whether the player is to be created.
    cell({ id, problem, known }) {
      if (problem) return <Text c="danger.4">{problem}</Text>
      return known ? (
        <Badge variant="default">{MATCHED_BY[known.found_by]}</Badge>
      ) : (
        <FateSwitch id={id} wanted="Создать" />
      )
    },
  },
  {
    id: 'player',
    heading: 'Игрок в системе',
    value: ({ known }) => known?.name,
    // Without a match, a faulty row gets a dash, while a usable one shows the name from `nameOf`.
    cell(row) {
      const { known, problem } = row
      if (!known) return problem ? '—' : nameOf(row)
      return (
        <Group gap="sm" wrap="nowrap">
          <PlayerAvatar player={{ ...known, avatar_url: null }} size={28} />
          <div>
            {known.name}
            <ChosenPerson row={row} />
          </div>
        </Group>
      )
    },
  },
  {
    id: 'before',
    heading: 'Текущий ELO',
    isFigure: true,
    value: ({ known }) => known?.rating,
    cell: ({ known }) => (known ? formatNumber(known.rating) : '—'),
  },
  {
    id: 'after',
    heading: 'Новый ELO',
    isFigure: true,
    value: ({ rating }) => rating,
    // Compared with `null` explicitly, so a rating of 0 is still shown as a number.
    cell: ({ rating }) => (rating === null ? '—' : formatNumber(rating)),
  },
  {
    id: 'change',
    heading: 'Δ',
    isFigure: true,
    value: change,
    // The check on `known` comes first because `change` gives no number without it.
    cell: (row) => (row.known ? <PointsChange points={change(row)} /> : '—'),
  },
]

/**
 * The two conditions are opposites, so each row belongs to exactly one group.
 */
const GROUPS = [
  ['Найдено', ({ known }: RatingImportRow) => Boolean(known)],
  ['Новые', ({ known }: RatingImportRow) => !known],
] as const

/** Ratings that players bring along from elsewhere into a club or, without one, into the platform. */
export function RatingImport({ clubId }: { clubId?: string }) {
  const ratings = useRatingImport(clubId)
  // There is no default: a further step would render nothing until it gets a case here.
  switch (ratings.step) {
    case 'choose':
      return (
        <Card
          title="Импорт рейтингов из файла"
          caption="Загрузите CSV или Excel файл с username/telegram_id и рейтингами"
        >
          <ChooseFile
            from={ratings}
            template="Скачать шаблон CSV"
            onTemplate={() => saveCsv('rating_import_template', RATING_IMPORT_TEMPLATE)}
          >
            <strong>Формат файла:</strong> Первая строка — заголовки. Колонки: username (или telegram_id),
            rating, name (опционально).
            <br />
            Сопоставление: по @username → telegram ID → имени игрока.
          </ChooseFile>
        </Card>
      )
    // Choosing a person for a row goes through `choosePeople` into the hook's state, from which
    // the rows are drawn.
    case 'preview':
      return (
        <Card
          title="Предпросмотр импорта"
          caption={`${counted(ratings.rows.length, ['запись', 'записи', 'записей'])} из файла`}
        >
          <ImportPreview
            from={ratings}
            columns={COLUMNS}
            groups={GROUPS}
            searchedBy={({ identifier, name, known }) => [identifier, name, known?.name ?? '']}
            who={(row) => <WhoInRow row={row} name={nameOf(row)} onChoose={ratings.choosePeople} />}
            action="Применить"
          />
        </Card>
      )
    // The second of each pair is the key of an outcome, the first its label. `reset` starts over
    // with another file.
    case 'outcome':
      return (
        <Card title="Импорт завершён" caption="Результаты обработки файла">
          <ImportOutcome
            from={ratings}
            outcomes={[
              ['Обновлено', 'updated'],
              ['Создано', 'created'],
              ['Пропущено', 'skipped'],
            ]}
            name={nameOf}
            action="Загрузить ещё один файл"
            onAction={ratings.reset}
          />
        </Card>
      )
  }
}
