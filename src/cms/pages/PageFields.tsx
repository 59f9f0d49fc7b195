/*
 * Draws the sections of a page as cards and picks an input for each field by its kind. PageFields
 * lays the fields out, putting a nested list side by side in one row, and Field binds each of them
 * to the form by its key. No state is held here: values and changes belong to the form passed in.
 */
import { Textarea, TextInput } from '@mantine/core'
import type { ReactNode } from 'react'
import { PICTURES } from '@/core/files/file-rules.ts'
import { PictureField } from '@/core/files/PictureField.tsx'
import type { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import type { PageField, PageSection } from './edited-page.ts'
import { IconPicker } from './IconPicker.tsx'

/**
 * The two messages come after the spread so that they replace those of PICTURES. The 5MB here is
 * only wording; changing it moves no limit.
 */
const RULES = {
  ...PICTURES,
  wrongKind: 'Пожалуйста, выберите изображение',
  tooLarge: 'Размер файла не должен превышать 5MB',
}

type Form = Pick<ReturnType<typeof useSubmitForm<Record<string, string>, unknown>>, 'values' | 'field'>

interface PageFieldsProps {
  sections: readonly PageSection[]
  form: Form
  /** What stands below a text's field. */
  noteOf: (field: PageField) => ReactNode
}

/** The texts of one part of a page. */
export const PageFields = ({ sections, ...props }: PageFieldsProps) =>
  sections.map(({ title, fields }) => (
    <Card key={title} title={title} level={2}>
      {fields.map((field) =>
        Array.isArray(field) ? (
          <FieldRow key={field[0]?.key} least="10.5rem">
            {field.map((one: PageField) => (
              <Field key={one.key} field={one} {...props} />
            ))}
          </FieldRow>
        ) : (
          <Field key={(field as PageField).key} field={field as PageField} {...props} />
        ),
      )}
    </Card>
  ))

/**
 * Given to text inputs only; icons and pictures are bound without it.
 */
const LONGEST = 5000

interface FieldProps extends Omit<PageFieldsProps, 'sections'> {
  field: PageField
}

function Field({ field, form, noteOf }: FieldProps) {
  // The sample serves as placeholder only where placeholder is undefined; an empty string would be
  // kept.
  const { key, label, kind, rows, sample, placeholder = sample, folder } = field
  const input = form.field(key)
  // Icons and pictures return early, so noteOf is called for text fields alone. A picture field
  // without a folder uploads to "about".
  if (kind === 'icon') return <IconPicker label={label} placeholder={placeholder} {...input} />
  if (kind === 'picture')
    return (
      <PictureField
        label={label}
        invitation={placeholder}
        addressPlaceholder="https://example.com/photo.jpg или загрузите файл"
        place={{ bucket: 'gallery', folder: folder ?? 'about', rules: RULES }}
        done={['Успешно загружено', 'Изображение добавлено']}
        {...input}
      />
    )
  const props = { label, placeholder, ...form.field(key, LONGEST) }
  return (
    <div>
      {rows ? <Textarea rows={rows} autosize minRows={rows} {...props} /> : <TextInput {...props} />}
      {noteOf(field)}
    </div>
  )
}
