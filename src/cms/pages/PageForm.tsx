/*
 * Edits all texts of one page, described by an EditedPage, in a single form spread over tabs.
 * PageForm loads the page's items and shows Texts once they are there. Texts derives the form's
 * starting values from them, turns changes back into items on saving, and puts a note under text
 * fields for which nothing is written yet. Note that textsOf comes from page-texts.ts and takes
 * the items too; edited-page.ts exports another function of that name.
 */
import { Button, Group, Stack, Text } from '@mantine/core'
import type { ReactNode } from 'react'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import type { Message } from '@/core/writing/messages.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { SampleBadge } from '../content/ContentValue.tsx'
import { type CmsContentItem, SITE_CONTENT_KEY, savePageContent, useCmsContentAdmin } from '../content.ts'
import type { EditedPage, PageField } from './edited-page.ts'
import { PageFields } from './PageFields.tsx'
import classes from './PageForm.module.css'
import { textsOf, textsToSave, writtenTexts } from './page-texts.ts'

interface PageFormProps {
  page: EditedPage
  title: string
  caption: string
  /** Where visitors find these texts. */
  shownAt?: string
  /**
   * done and failed serve both the form and the adopting of a sample; unread is shown when loading
   * fails.
   */
  messages: { done: Message; unread: string; failed: string }
  /** Parts that are no form of the page's texts. */
  more?: (items: readonly CmsContentItem[]) => { id: string; label: string; content: ReactNode }[]
}

/** All texts of a page in one form. What its fields don't show stays as it is stored. */
export function PageForm({ title, caption, shownAt, ...form }: PageFormProps) {
  return (
    <Stack gap="lg">
      <SectionHeading level={1} title={title} caption={caption} />
      {shownAt && <Text c="dimmed">{shownAt}</Text>}
      <QueryState
        // The blog's articles are a list of their own.
        query={useCmsContentAdmin([form.page.slug], 'posts')}
        failed={form.messages.unread}
        isEmpty={() => false}
      >
        {(items) => <Texts items={items} {...form} />}
      </QueryState>
    </Stack>
  )
}

interface TextsProps extends Omit<PageFormProps, 'title' | 'caption' | 'shownAt'> {
  items: readonly CmsContentItem[]
}

/**
 * Holds the one form that all tabs share, so edits made in one tab are still there in the next.
 */
function Texts({ page, items, messages, more }: TextsProps) {
  const form = useSubmitForm({
    of: page.slug,
    stored: textsOf(page, items),
    // Gets the changes together with the loaded items, from which textsToSave works out what to
    // store.
    submit: (changes) => savePageContent(page.slug, textsToSave(page, items, changes)),
    reloads: [SITE_CONTENT_KEY],
    done: messages.done,
    failed: messages.failed,
  })
  // Built from the stored items, not from the form, so typing alone doesn't make a note disappear.
  const written = writtenTexts(items)
  // Saves this one sample past the form, leaving unsaved edits in other fields out of the write.
  const [adopt] = useWrite(
    ({ key, sample = '' }: PageField) =>
      savePageContent(page.slug, textsToSave(page, items, { [key]: sample })),
    { reloads: [SITE_CONTENT_KEY], done: messages.done, failed: messages.failed },
  )
  // Suppose nothing is written and the sample is "A". While the field holds "A", badge and button
  // appear; once it reads "B", both go, but the line with the page's present words stays until
  // something is saved.
  const noteOf = (field: PageField) => {
    if (written[field.key]) return null
    // Without the Boolean test an empty field with an empty sample would pass for a sample.
    const isSample = Boolean(field.sample) && form.values[field.key] === field.sample
    // Pages without shownText get undefined here, and so no such line.
    const shown = page.shownText?.(written, field.key)
    return (
      <Group gap="sm" className={classes.note}>
        {isSample && <SampleBadge />}
        {shown && <Text size="sm">Сейчас на странице: «{shown}»</Text>}
        {isSample && (
          <Button variant="subtle" size="sm" onClick={() => adopt(field)}>
            Поставить образец
          </Button>
        )}
      </Group>
    )
  }
  // Each tab has its own SubmitForm and save button, but all of them submit the same form.
  const tabs = page.tabs.map(({ id, label, sections }) => ({
    id,
    label,
    content: (
      <SubmitForm form={form} action="Сохранить изменения">
        <PageFields sections={sections} form={form} noteOf={noteOf} />
      </SubmitForm>
    ),
  }))
  return <PanelTabs label="Части страницы" tabs={[...tabs, ...(more?.(items) ?? [])]} />
}
