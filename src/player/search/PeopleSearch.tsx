import { useDebouncedValue } from '@mantine/hooks'
import { UserSearch } from 'lucide-react'
import { type ReactNode, type Ref, useState } from 'react'
import { useLasting } from '@/ui/dialogs/left.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import classes from './PeopleSearch.module.css'
import { type FoundPlayer, type PeopleScope, usePeople } from './queries.ts'

/** Whoever types is not interrupted by an answer to each letter. */
const TYPING_MS = 200

interface PeopleSearchProps {
  /** Says to screen readers who is looked for: «Поиск соперника». */
  label: string
  placeholder?: string
  among: PeopleScope
  /** A name that is typed elsewhere, looked for while the field is empty. */
  otherwise?: string
  /** Stands beside the field. */
  aside?: ReactNode
  notFound?: ReactNode
  /** Shown when there is nobody even before something is typed. */
  nobody?: ReactNode
  ref?: Ref<HTMLInputElement>
  /** Draws the people that were found by these words: a `RowList` with what can be done to each. */
  children: (found: FoundPlayer[], words: string) => ReactNode
}

/** Where somebody is picked: a field, and the people whom it finds. */
export function PeopleSearch(props: PeopleSearchProps) {
  const { label, placeholder, among, otherwise = '', aside, ref, children } = props
  const { notFound = <EmptyState icon={UserSearch} title="Никто не найден" />, nobody } = props
  const [typed, setTyped] = useLasting(`sought by ${label}`, '')
  const [sought] = useDebouncedValue(typed.trim() || otherwise, TYPING_MS)
  const people = usePeople(sought, among)
  // Until others are found, those before stay on screen.
  const [answered, setAnswered] = useState(sought)
  if (answered !== sought && !people.isPlaceholderData) setAnswered(sought)
  return (
    <div className={classes.search}>
      <div className={classes.field}>
        <SearchField
          ref={ref}
          label={label}
          placeholder={placeholder}
          value={typed}
          onChange={setTyped}
          isFirst
        />
        {aside}
      </div>
      <div className={classes.found}>
        <QueryState
          query={people}
          failed="Не удалось найти игроков"
          waiting={<WaitingRows />}
          empty={(!sought && nobody) || notFound}
        >
          {(found) => children(found, answered)}
        </QueryState>
      </div>
    </div>
  )
}
