/*
 * Draws one labelled switch per event in the list and binds it to the form field named by the
 * event's key, so a key without a matching field would not work.
 */
import { Switch } from '@mantine/core'
import { useId } from 'react'
import type { AdminPushEvent } from '@/core/notifications/admin-push-texts.ts'
import type { PlayerPushEvent } from '@/core/notifications/club-push-texts.ts'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import type { PushEvent } from './events.ts'
import type { PushForm } from './use-push-settings.ts'

interface EventSwitchesProps {
  events: readonly PushEvent<AdminPushEvent | PlayerPushEvent>[]
  form: PushForm
}

/** A switch for each kind of push. */
export function EventSwitches({ events, form }: EventSwitchesProps) {
  // The admin's and the players' lists can be on the page together; the prefix keeps label and
  // switch ids distinct between them.
  const id = useId()
  return (
    <RowList rows={events}>
      {({ key, label, description, icon: Icon }) => (
        <Row
          key={key}
          leading={<Icon size={20} aria-hidden />}
          title={<label htmlFor={id + key}>{label}</label>}
          caption={description}
          actions={<Switch id={id + key} {...form.field(key)} />}
        />
      )}
    </RowList>
  )
}
