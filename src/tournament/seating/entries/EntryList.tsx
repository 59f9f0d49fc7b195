/*
 * Shows one list of entries with a search field, and below it the matches from the other lists,
 * each group with its own actions. Rows are computed from deferred copies of the entries and of
 * the search text, then each is looked up again through findLatest before it is drawn. Pressing a
 * row stores its id, from which the one sheet at the end finds its entry.
 */
import { type ReactNode, useCallback, useDeferredValue, useMemo, useState } from 'react'
import { useClubNames } from '@/player/search/club-names.ts'
import { describeClubName } from '@/player/search/recognition.ts'
import { RowList } from '@/ui/lists/RowList.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { isFound } from '@/ui/lists/search.ts'
import type { Selection } from '@/ui/lists/selection.ts'
import { useLingering } from '@/ui/lists/use-lingering.ts'
import { SectionHeading, type SectionHeadingProps } from '@/ui/surfaces/SectionHeading.tsx'
import type { Entry } from '../queries.ts'
import type { EntryPanel } from '../use-entry-panel.tsx'
import { useMeant } from './changed-here.ts'
import type { StackMarks } from './EntryDetails.tsx'
import classes from './EntryList.module.css'
import { EntryRow } from './EntryRow.tsx'
import { EntrySheet } from './EntrySheet.tsx'
import { groupEntries } from './entry-lists.ts'
import type { RowAction } from './row-actions.ts'
import { useNamesakes } from './use-namesakes.ts'

interface EntryListProps {
  panel: EntryPanel
  entries: Entry[]
  /**
   * These belong to this list alone; matches from other lists get the actions of their own group
   * from the panel.
   */
  rowActions: RowAction[]
  /** Keep it the same object while nothing in it changes. */
  stacks?: StackMarks
  isNumbered?: boolean
  /** Gives each row a check box. */
  selection?: Selection
  /** Shown when nobody is in the list. */
  empty: ReactNode
  /** The search stands beside it. */
  heading?: SectionHeadingProps
  /** Between heading and list. */
  children?: ReactNode
}

/** A list this long is searched rather than read. */
const LONG_LIST = 9

/** Where somebody is who was sought in another list. */
const ELSEWHERE = [
  ['playing', 'В игре'],
  ['registered', 'Ожидают подтверждения'],
  ['eliminated', 'Выбыли'],
] as const

interface HeadProps extends Pick<EntryListProps, 'heading' | 'children'> {
  search: ReactNode
}

function Head({ heading, search, children }: HeadProps) {
  const field = search && <div className={classes.search}>{search}</div>
  return (
    <>
      {heading ? (
        <SectionHeading {...heading}>
          {heading.children}
          {field}
        </SectionHeading>
      ) : (
        field
      )}
      {children}
    </>
  )
}

export function EntryList(props: EntryListProps) {
  const { panel, rowActions, stacks, isNumbered, selection, empty, heading, children } = props
  const [searched, setSearched] = useState('')
  // The rows follow a moment later: with hundreds of them a letter, a tick or the clock would have to wait.
  const entries = useDeferredValue(props.entries)
  // The whole field, needed beside the list's own entries to tell who has changed status, who
  // shares a name and who is found elsewhere.
  const everybody = useDeferredValue(panel.entries)
  const sought = useDeferredValue(searched)
  // The id is kept and not the entry, so the sheet shows the present state of the player after
  // each change.
  const [openId, setOpenId] = useState<string | null>(null)
  const clubNames = useClubNames(panel.tournament.clan_id)
  // A change of its identity filters the list anew, so it depends on nothing but the deferred text
  // and the club names.
  const isSought = useCallback(
    (entry: Entry) => isFound(sought, entry.player?.name, clubNames[entry.player_id]),
    [sought, clubNames],
  )
  // A player who has only moved to another table than the chosen one has not left.
  const [found, left, list] = useLingering(
    useMemo(() => entries.filter(isSought), [entries, isSought]),
    (row) => isSought(row) && everybody.find(({ id }) => id === row.id)?.status !== row.status,
  )
  // Fed with the entries as they are now, not the deferred ones, so a row need not wait for the
  // slower list to show a change.
  const findLatest = useMeant(panel.entries)
  // Counted before the search: whoever is third in the list keeps #3 when he is the only one
  // found.
  const numbers = new Map(isNumbered ? entries.map(({ id }, index) => [id, `#${index + 1}`]) : [])
  const apart = useNamesakes(panel.tournament.clan_id, everybody)
  // The field stays while there is text in it, even if the list shrinks below nine; otherwise the
  // text could not be cleared.
  const search = (entries.length >= LONG_LIST || searched) && (
    <SearchField label="Поиск игрока" value={searched} onChange={setSearched} />
  )
  const head = (
    <Head heading={heading} search={search}>
      {children}
    </Head>
  )
  // Rows that linger count too: the last one to leave is still shown before the notice for an
  // empty list takes his place.
  if (!entries.length && !found.length)
    return (
      <div className={classes.whole}>
        {head}
        {empty}
      </div>
    )

  // Lingering rows may be missing from entries already, so both are joined; without that a player
  // who has just left would stand here and in his new group at once.
  const listed = new Set([...entries, ...found].map(({ id }) => id))
  // A blank search, or one of spaces only, looks nowhere else, so the other lists do not appear
  // unasked.
  const others = groupEntries(
    sought.trim() ? everybody.filter((entry) => !listed.has(entry.id) && isSought(entry)) : [],
  )
  const elsewhere = ELSEWHERE.filter(([group]) => others[group].length)
  const isOpen = ({ id }: Entry) => id === openId
  const openGroup = ELSEWHERE.find(([group]) => others[group].some(isOpen))?.[0]
  // Looks through all entries of this list and not only the found ones, so typing a search does
  // not close the sheet. An id that is in neither place gives undefined, and that closes it.
  const open = (openGroup ? others[openGroup] : entries).find(isOpen)

  /** Whoever is found by the name that his club gave him says so. */
  const noteOf = (entry: Entry) =>
    isFound(sought, entry.player?.name) ? apart.get(entry.id) : describeClubName(clubNames[entry.player_id])
  // Makes the function that draws a row, once for each set of actions. Ticks are left out for
  // other lists, since the selection belongs to this one.
  const rowWith = (rowActions: RowAction[], hasTicks: boolean) => (listed: Entry) => {
    const [entry, hasJustLeft] = findLatest(listed)
    // Either source is enough: the latest state may know of the move before the deferred list
    // does.
    const hasLeft = hasJustLeft || left.has(entry.id)
    return (
      <EntryRow
        key={entry.id}
        entry={entry}
        // Whose number is the next one's by now keeps the room for it.
        number={numbers.get(entry.id) ?? (isNumbered && hasLeft ? '' : undefined)}
        playersPerTable={panel.tournament.players_per_table ?? undefined}
        paidPlaces={panel.paidPlaces}
        rowActions={rowActions}
        stacks={stacks}
        boughtLabel={panel.boughtLabel}
        isShort={panel.settings.hasShortRows}
        apart={noteOf(entry)}
        hasLeft={hasLeft}
        isTicked={hasTicks ? selection?.[0].has(entry.id) : undefined}
        onTick={hasTicks ? selection?.[1] : undefined}
        act={panel.act}
        setChips={panel.isOver ? undefined : panel.actions.setChips}
        onOpen={setOpenId}
      />
    )
  }
  return (
    <div className={classes.whole}>
      {head}
      {found.length > 0 && (
        <div ref={list}>
          <RowList rows={found}>{rowWith(rowActions, true)}</RowList>
        </div>
      )}
      {elsewhere.map(([group, title]) => (
        <section key={group}>
          <SectionHeading level={4} title={title} />
          <RowList rows={others[group]}>{rowWith(panel.rowActions[group], false)}</RowList>
        </section>
      ))}
      {!found.length && !elsewhere.length && <p className={classes.nobody}>Никто не найден: «{sought}»</p>}
      <EntrySheet
        panel={panel}
        apart={apart}
        entry={open && findLatest(open)[0]}
        rowActions={openGroup ? panel.rowActions[openGroup] : rowActions}
        onClose={() => setOpenId(null)}
      />
    </div>
  )
}
