import { Switch } from '@mantine/core'
import { useId } from 'react'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import type { PushEvent } from './events.ts'

interface EventSwitchesProps<Key extends string> {
  events: readonly PushEvent<Key>[]
  /** What is not in it counts as off. */
  wanted: Partial<Record<Key, boolean>>
  onToggle: (key: Key) => void
}

/** A switch for each kind of push. */
export function EventSwitches<Key extends string>({ events, wanted, onToggle }: EventSwitchesProps<Key>) {
  const id = useId()
  return (
    <RowList rows={events}>
      {({ key, label, description, icon: Icon }) => (
        <Row
          key={key}
          leading={<Icon size={20} aria-hidden />}
          title={<label htmlFor={id + key}>{label}</label>}
          caption={description}
          actions={<Switch id={id + key} checked={Boolean(wanted[key])} onChange={() => onToggle(key)} />}
        />
      )}
    </RowList>
  )
}
