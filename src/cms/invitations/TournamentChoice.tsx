/*
 * Lets the user search for a tournament and hands the full record to the parent. Typed text passes
 * through a debounce into the query, whose results become the options unfiltered, because the
 * matching has already been done there. Scrolling to the bottom raises the limit, and new text
 * puts it back.
 */
import { Select } from '@mantine/core'
import { useDebouncedValue } from '@mantine/hooks'
import dayjs from 'dayjs'
import { useEffect, useState } from 'react'
import { toast } from '@/ui/feedback/toast.ts'
import { formatDayOfYear } from '@/ui/text/format.ts'
import classes from './InvitationGenerator.module.css'
import { type InvitedTournament, useInvitedTournaments } from './queries.ts'

/** Whoever types is not interrupted by an answer to each letter. */
const TYPING_MS = 250
/**
 * Both the first limit and the step: 50, then 100, then 150. The list grows only while it is
 * exactly full, so 37 results at a limit of 50 end the growth.
 */
const PAGE = 50

/**
 * Serves as the option's label and as the text that tells a chosen name from a search, so both
 * uses must keep the same format.
 */
const nameOf = ({ name, start_time }: InvitedTournament) =>
  `${name} - ${dayjs(start_time).format('DD.MM HH:mm')}`

/** Any tournament of any club: the nearest are there at once, the others by name or further down. */
export function TournamentChoice({ onChoose }: { onChoose: (tournament: InvitedTournament) => void }) {
  // Holds the whole record, not just its id, so its name can still be compared after the results
  // have changed and no longer include it.
  const [chosen, setChosen] = useState<InvitedTournament>()
  const [typed, setTyped] = useState('')
  const [limit, setLimit] = useState(PAGE)
  // The field itself shows the chosen one's name.
  const [sought] = useDebouncedValue(chosen && typed === nameOf(chosen) ? '' : typed, TYPING_MS)
  const { data: found = [], isError, isFetching, refetch } = useInvitedTournaments(sought, limit)
  // Depends on isError alone, so a failure is announced once and not again at each render.
  useEffect(() => {
    if (isError) toast.error('Ошибка', 'Не удалось загрузить турниры')
  }, [isError])

  return (
    <Select
      label="Выберите турнир"
      placeholder="Загрузить данные турнира..."
      searchable
      allowDeselect={false}
      data={found.map((tournament) => ({ value: tournament.id, label: nameOf(tournament) }))}
      filter={({ options }) => options}
      nothingFoundMessage={
        isFetching ? 'Загрузка…' : isError ? 'Не удалось загрузить турниры' : 'Ничего не найдено'
      }
      scrollAreaProps={{ onBottomReached: () => found.length === limit && setLimit(limit + PAGE) }}
      renderOption={({ option }) => {
        // May be undefined, and the club may be null; the missing parts are filtered out before
        // joining, so no stray separator is left.
        const tournament = found.find(({ id }) => id === option.value)
        return (
          <span className={classes.choice}>
            {option.label}
            <small>
              {[tournament?.club?.name, formatDayOfYear(tournament?.start_time)].filter(Boolean).join(' · ')}
            </small>
          </span>
        )
      }}
      value={chosen?.id ?? null}
      onSearchChange={(text) => {
        // New text starts again from the first page, or a limit raised by scrolling would carry
        // over to the next search.
        setTyped(text)
        setLimit(PAGE)
      }}
      onDropdownOpen={() => isError && refetch()}
      onChange={(id) => {
        // An id that is null or not among the current results is ignored, leaving the earlier
        // choice in place.
        const tournament = found.find((one) => one.id === id)
        if (!tournament) return
        setChosen(tournament)
        onChoose(tournament)
      }}
    />
  )
}
