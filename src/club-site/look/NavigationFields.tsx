/*
 * Lets staff hide sections of the sidebar and rename them. Both cards go through the same list of
 * sections and address the form by "record/section id", one field for each section. On saving,
 * changesByKey gathers these fields into their records: 'desktop_visible_sections/rating' with
 * 'false' is sent as { desktop_visible_sections: { rating: false } }. An id must therefore hold no
 * slash.
 */
import { Stack, Switch, TextInput } from '@mantine/core'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { DESKTOP_SECTIONS } from './sections.ts'
import type { LookForm } from './use-look-form.ts'

/** Which parts of the site the sidebar offers, and what it calls them. */
export function NavigationFields({ form }: { form: LookForm }) {
  // An empty name falls back to the section's usual label, so clearing the field is how a renaming
  // is undone. The switches show the new name while it is being typed; the text fields keep the
  // usual one.
  const nameOf = (id: string, label: string) => form.values[`desktop_nav_labels/${id}`] || label
  return (
    <Stack gap="lg">
      <Card title="Видимые разделы" caption="Скрытого раздела нет в сайдбаре, плитки на главной остаются">
        <RowList rows={DESKTOP_SECTIONS}>
          {({ id, label, icon: Icon }) => (
            <Row
              key={id}
              leading={<Icon size={20} aria-hidden />}
              title={nameOf(id, label)}
              actions={
                <Switch
                  aria-label={nameOf(id, label)}
                  checked={form.values[`desktop_visible_sections/${id}`] !== 'false'}
                  onChange={({ currentTarget }) =>
                    form.set({ [`desktop_visible_sections/${id}`]: String(currentTarget.checked) })
                  }
                />
              }
            />
          )}
        </RowList>
      </Card>
      <Card title="Кастомные названия разделов" caption="Отображаются в сайдбаре десктопной версии">
        <FieldRow least="12rem">
          {DESKTOP_SECTIONS.map(({ id, label }) => (
            <TextInput
              key={id}
              label={label}
              placeholder={label}
              {...form.field(`desktop_nav_labels/${id}`, 30)}
            />
          ))}
        </FieldRow>
      </Card>
    </Stack>
  )
}
