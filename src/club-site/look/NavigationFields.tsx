import { Stack, Switch, TextInput } from '@mantine/core'
import { readRecord } from '@/club/desktop-look.ts'
import { Card } from '@/ui/Card.tsx'
import { FieldRow } from '@/ui/FieldRow.tsx'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import { DESKTOP_SECTIONS } from './fields.tsx'
import type { LookForm } from './use-look-form.ts'

/** Which parts of the site the sidebar offers, and what it calls them. */
export function NavigationFields({ form }: { form: LookForm }) {
  const visible = readRecord<boolean>(form.values.desktop_visible_sections)
  const labels = readRecord<string>(form.values.desktop_nav_labels)
  const show = (id: string, isShown: boolean) =>
    form.set({ desktop_visible_sections: JSON.stringify({ ...visible, [id]: isShown }) })
  const rename = (id: string, label: string) =>
    form.set({ desktop_nav_labels: JSON.stringify({ ...labels, [id]: label }) })
  return (
    <Stack gap="lg">
      <Card title="Видимые разделы">
        <RowList rows={DESKTOP_SECTIONS}>
          {({ id, label, icon: Icon }) => (
            <Row
              key={id}
              leading={<Icon size={20} aria-hidden />}
              title={labels[id] || label}
              actions={
                <Switch
                  aria-label={labels[id] || label}
                  checked={visible[id] !== false}
                  onChange={() => show(id, visible[id] === false)}
                />
              }
            />
          )}
        </RowList>
      </Card>
      <Card title="Кастомные названия разделов">
        <FieldRow least="12rem">
          {DESKTOP_SECTIONS.map(({ id, label }) => (
            <TextInput
              key={id}
              label={label}
              placeholder={label}
              maxLength={30}
              value={labels[id] ?? ''}
              onChange={({ currentTarget }) => rename(id, currentTarget.value)}
            />
          ))}
        </FieldRow>
      </Card>
    </Stack>
  )
}
