import { Group, Text } from '@mantine/core'
import type { ReactNode } from 'react'
import { useTranslation } from '@/core/texts/texts.ts'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { PlainSelect } from '@/ui/inputs/PlainSelect.tsx'

interface ClubFilterProps<Club extends { id: string; name: string }> {
  label: string
  clubs: readonly Club[]
  allLabel: string
  /** The chosen club, null for all. A set where several may be chosen at once. */
  value: string | null | ReadonlySet<string>
  onChange: (clubId: string | null) => void
  icon: (club: Club) => ReactNode
}

const SIDE_BY_SIDE = 8

/** A long one leaves the others in sight. */
const Name = ({ children }: { children: string }) => (
  <Text span inherit truncate maw="14rem" title={children}>
    {children}
  </Text>
)

/** Few clubs stand side by side. Of many, only the chosen ones do, and a list offers the others. */
export function ClubFilter<Club extends { id: string; name: string }>(props: ClubFilterProps<Club>) {
  const { label, clubs, allLabel, value, onChange, icon } = props
  const { t } = useTranslation()
  const chosen = value instanceof Set ? value : new Set(value ? [value] : [])
  const isLong = clubs.length > SIDE_BY_SIDE
  const inSight = isLong ? clubs.filter(({ id }) => chosen.has(id)) : clubs
  const others = isLong ? clubs.filter(({ id }) => !chosen.has(id)) : []
  return (
    <Group gap="sm" wrap="nowrap">
      <Choices
        label={label}
        options={[
          { value: null, label: allLabel },
          ...inSight.map((club) => ({ value: club.id, label: <Name>{club.name}</Name>, icon: icon(club) })),
        ]}
        value={chosen.size ? chosen : null}
        onChange={onChange}
      />
      {isLong && (
        <PlainSelect
          label={t('clubs.choose')}
          options={[
            { value: '', label: t('clubs.choose') },
            ...others
              .map(({ id, name }) => ({ value: id, label: name }))
              .sort((one, other) => one.label.localeCompare(other.label)),
          ]}
          value=""
          onChange={onChange}
        />
      )}
    </Group>
  )
}
