/*
 * Shows the search field, the order select and the result choices above a list of hands, and keeps
 * no state of its own. Each control passes onChange a copy of the whole filter with one field
 * replaced, so the other two choices survive a change. The parent must hand the new filter back in
 * for the controls to show it.
 */
import { Choices } from '@/ui/inputs/Choices.tsx'
import { PlainSelect } from '@/ui/inputs/PlainSelect.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import classes from './HandHistoryPanel.module.css'
import type { HandFilter } from './hand-results.ts'

interface HandHistoryFiltersProps {
  filter: HandFilter
  onChange: (filter: HandFilter) => void
  /** How many hands there are, and how many are left by the filter. */
  total: number
  /**
   * The count line appears only while this is below total: 12 of 50 reads "12 из 50", and 50 of 50
   * shows nothing.
   */
  found: number
}

/**
 * Cancelled hands have the result 'void', which has no choice here, so they come up only under
 * 'all'.
 */
const RESULTS = [
  { value: 'all', label: 'Все' },
  { value: 'won', label: 'Выигрыши' },
  { value: 'lost', label: 'Проигрыши' },
  { value: 'folded', label: 'Фолды' },
] as const

/**
 * Each value must be a key of ORDERS in hand-results.ts, since filterRows looks up its comparator
 * by it.
 */
const ORDERS = [
  { value: 'newest', label: 'Сначала новые' },
  { value: 'oldest', label: 'Сначала старые' },
  { value: 'biggest_pot', label: 'Большой банк' },
  { value: 'biggest_win', label: 'Большой выигрыш' },
] as const

/** What of the hands is in sight, and in which order. */
export const HandHistoryFilters = ({ filter, onChange, total, found }: HandHistoryFiltersProps) => (
  <div className={classes.filters}>
    <SearchField
      label="Поиск по номеру руки"
      placeholder="Поиск по номеру руки..."
      value={filter.searched}
      onChange={(searched) => onChange({ ...filter, searched })}
    />
    <PlainSelect
      label="Порядок рук"
      options={ORDERS}
      value={filter.order}
      onChange={(order) => onChange({ ...filter, order })}
    />
    <Choices
      label="Результат"
      options={RESULTS}
      value={filter.result}
      onChange={(result) => onChange({ ...filter, result })}
    />
    {found < total && (
      <span className={classes.found} role="status">
        {found} из {total}
      </span>
    )}
  </div>
)
