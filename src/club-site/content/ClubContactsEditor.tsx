/*
 * Edits the club's contacts in one form whose fields come from the contacts table. Stored entries
 * are turned into values by key, the form tracks what differs from them, and saving writes the
 * differing keys back as content entries. A new row in the table therefore brings its own field
 * and its own entry without changes here.
 */
import { Textarea, TextInput } from '@mantine/core'
import { CLUB_CONTACTS, contactHint } from '@/club/contacts.ts'
import type { useClubContentEditor } from '@/club/content.ts'
import { clubContentKey, saveClubContent } from '@/club/content.ts'
import { valuesOfKeys } from '@/core/forms/key-values.ts'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'

interface ClubContactsEditorProps {
  clubId: string
  getByType: ReturnType<typeof useClubContentEditor>['getByType']
}

/** How visitors reach the club: one text for each key of the table. */
export function ClubContactsEditor({ clubId, getByType }: ClubContactsEditorProps) {
  const items = getByType('contact').map((item) => ({ key: item.content_key, value: item.content_value }))
  const form = useSubmitForm({
    stored: valuesOfKeys(CLUB_CONTACTS, items),
    // Untouched contacts are not written. If two fields were edited, two entries are sent, each
    // with the table's label as its title. An emptied field is saved as an empty string; its entry
    // is not deleted here.
    submit: (changes) =>
      saveClubContent(
        clubId,
        CLUB_CONTACTS.filter(({ key }) => key in changes).map(({ key, label }) => ({
          content_type: 'contact',
          content_key: key,
          content_value: changes[key] ?? '',
          title: label,
        })),
      ),
    reloads: [clubContentKey(clubId)],
    done: 'Сохранено!',
    failed: 'Не удалось сохранить контакты',
  })
  // Rows of the table differ in their optional properties, so the fields are chosen by whether a
  // property exists. A row with isLong gets a text area of three rows; the others get a single
  // line, with a hint worked out from what is typed at the moment.
  return (
    <Card
      level={2}
      title="Контактная информация"
      caption="Отображается на вкладке «Контакты» в десктопной и мобильной версиях"
    >
      <SubmitForm
        form={form}
        action="Сохранить контакты"
        busyAction="Сохранение..."
        isBlocked={!form.isChanged}
      >
        <FieldRow least="12rem">
          {CLUB_CONTACTS.map(({ key, label, placeholder, ...contact }) =>
            'isLong' in contact ? (
              <Textarea
                key={key}
                label={label}
                placeholder={placeholder}
                rows={3}
                {...form.field(key, 2000)}
              />
            ) : (
              <TextInput
                key={key}
                label={label}
                placeholder={placeholder}
                inputMode={'inputMode' in contact ? contact.inputMode : undefined}
                description={contactHint(key, form.values[key])}
                inputWrapperOrder={['label', 'input', 'description', 'error']}
                {...form.field(key, 500)}
              />
            ),
          )}
        </FieldRow>
      </SubmitForm>
    </Card>
  )
}
