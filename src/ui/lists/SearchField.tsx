import { CloseButton, TextInput } from '@mantine/core'
import { Search } from 'lucide-react'
import type { Ref } from 'react'
import { makeRoomBelow } from '../scrolling/room-below.ts'

interface SearchFieldProps {
  /** Says to screen readers what is looked through: «Поиск игрока». */
  label: string
  placeholder?: string
  value: string
  onChange: (searched: string) => void
  /** Takes the focus when the dialog around it opens. */
  isFirst?: boolean
  ref?: Ref<HTMLInputElement>
}

/** What is typed here is compared with `isFound`. */
export const SearchField = ({
  label,
  placeholder = 'Поиск...',
  value,
  onChange,
  isFirst,
  ref,
}: SearchFieldProps) => (
  <TextInput
    ref={ref}
    type="search"
    placeholder={placeholder}
    aria-label={label}
    leftSection={<Search size={18} aria-hidden />}
    rightSection={value && <CloseButton aria-label="Очистить поиск" onClick={() => onChange('')} />}
    value={value}
    onChange={({ currentTarget }) => {
      onChange(currentTarget.value)
      makeRoomBelow(currentTarget)
    }}
    data-autofocus={isFirst || undefined}
  />
)
