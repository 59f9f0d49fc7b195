/*
 * Draws one tournament in the publication list, with its state as a badge and the actions open to
 * it. What is possible comes from describePublication, what is running from the shared actions
 * object, so the row holds no state of its own. Hiding, publishing and archiving start at once
 * when pressed, while deletion first waits for an answer to a confirmation.
 */
import { ActionIcon, Badge, Button } from '@mantine/core'
import { Archive, Eye, EyeOff, Trash2 } from 'lucide-react'
import { useId } from 'react'
import { Row } from '@/ui/lists/Row.tsx'
import { counted, formatDate, formatRubles, PLAYERS } from '@/ui/text/format.ts'
import { confirmRemoval } from '../../record/confirm-removal.tsx'
import { entryFee } from '../../record/fields.ts'
import type { usePublication } from './actions.ts'
import { describePublication, getPublicationBadge, type PublishableTournament } from './publication.ts'

interface PublishedTournamentProps {
  tournament: PublishableTournament
  /** Otherwise it can only be published. */
  canChange: boolean
  /**
   * Handed in by the list, so that the rows share one set of writes instead of each creating its
   * own.
   */
  actions: ReturnType<typeof usePublication>
}

export function PublishedTournament({ tournament, canChange, actions }: PublishedTournamentProps) {
  const { id, name, is_archived, start_time, finished_at, max_players } = tournament
  // Hiding needs a published tournament and publishing an unpublished one, so those two buttons
  // don't appear together. A finished, published one that may be changed offers hide, archive and
  // delete; an archived one offers delete alone.
  const { canHide, canPublish, canArchive } = describePublication(tournament, canChange)
  const { label, color } = getPublicationBadge(tournament)
  // Disables all buttons of the row together, so that a second action isn't started on a
  // tournament while one is known to be running.
  const isBusy = actions.isBusyWith(tournament)
  // Ties the buttons to the title through aria-describedby: their words are the same in every row,
  // and a screen reader needs the name to tell them apart.
  const nameId = useId()
  const askToDelete = async () => {
    // A falsy answer leaves the tournament as it is; otherwise the answer goes along to the
    // deletion, which needs to know what becomes of the results.
    const removal = await confirmRemoval(tournament)
    if (removal) actions.deleteTournament(tournament, removal)
  }
  return (
    <Row
      titleId={nameId}
      title={name}
      caption={
        is_archived
          ? `Завершён: ${finished_at ? formatDate(finished_at) : 'Дата неизвестна'}`
          : [
              formatDate(start_time),
              formatRubles(entryFee(tournament)),
              max_players ? counted(max_players, PLAYERS) : 'без ограничения',
            ].join(' • ')
      }
      figure={<Badge color={color}>{label}</Badge>}
      hasLongActions={!is_archived}
      actions={
        <>
          {canHide && (
            <Button
              variant="default"
              leftSection={<EyeOff size={18} />}
              aria-describedby={nameId}
              disabled={isBusy}
              onClick={() => actions.unpublishTournament(id)}
            >
              Скрыть
            </Button>
          )}
          {canPublish && (
            <Button
              leftSection={<Eye size={18} />}
              aria-describedby={nameId}
              disabled={isBusy}
              onClick={() => actions.publishTournament(tournament)}
            >
              Опубликовать
            </Button>
          )}
          {canArchive && (
            <Button
              variant="default"
              leftSection={<Archive size={18} />}
              aria-describedby={nameId}
              disabled={isBusy}
              onClick={() => actions.archiveTournament(id)}
            >
              Архив
            </Button>
          )}
          {canChange && (
            <ActionIcon
              title="Удалить"
              aria-label={`Удалить «${name}»`}
              disabled={isBusy}
              onClick={askToDelete}
            >
              <Trash2 size={18} />
            </ActionIcon>
          )}
        </>
      }
    />
  )
}
