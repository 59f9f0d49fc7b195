/*
 * Edits one legal document of a club, either typed as Markdown or converted from a Word file, with
 * a preview of the result. Text and file address live together in one form, which typing,
 * importing and previewing share. An import reads and uploads the file and then fills the form;
 * the document itself changes only when the form is submitted. Saving passes along the document
 * that was loaded, so that a version stored by somebody else meanwhile isn't overwritten.
 */
import { Anchor, Badge, Button, Group, Stack, Text, Textarea } from '@mantine/core'
import { Eye, FileUp, Pencil } from 'lucide-react'
import { useState } from 'react'
import type { Tables } from '@/core/backend/database.types.ts'
import { FileDrop } from '@/core/files/FileDrop.tsx'
import { type FileRules, MEGABYTE } from '@/core/files/file-rules.ts'
import { uploadFile } from '@/core/files/upload.ts'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused } from '@/core/writing/write.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatDateTime } from '@/ui/text/format.ts'
import { Markdown } from '@/ui/text/Markdown.tsx'
import { safeLink } from '@/ui/text/safe-link.ts'
import { titleOfDocument } from '../consent/documents.ts'
import { htmlToMarkdown } from './html-to-markdown.ts'
import classes from './LegalDocumentPanel.module.css'
import { type ClubLegalDocument, legalDocumentsKey, saveLegalDocument } from './queries.ts'

/**
 * The size limit stands both in `largest` and in the message; change them together.
 */
const WORD: FileRules = {
  kinds: {
    'application/vnd.openxmlformats-officedocument.wordprocessingml.document': 'docx',
    'application/msword': 'doc',
  },
  largest: 10 * MEGABYTE,
  wrongKind: 'Поддерживаются только файлы .docx',
  tooLarge: 'Максимальный размер файла — 10 МБ',
}

/** Its text, and the document as others may download it. */
async function readWordFile(file: File) {
  // Loaded on demand, so the Word converter costs nothing until somebody picks a file.
  const [{ default: mammoth }, { writeOutNumbers }, { tidyDocument }] = await Promise.all([
    import('mammoth'),
    import('./write-out-numbers.ts'),
    import('./tidy-document.ts'),
  ])
  async function convert() {
    // The numbers are written into a copy meant for conversion only. `tidied` itself is returned
    // without them and is the file that gets uploaded.
    const tidied = await tidyDocument(file)
    const { value } = await mammoth.convertToHtml({
      arrayBuffer: writeOutNumbers(await tidied.arrayBuffer()),
    })
    // Pictures have to be looked for in the HTML, because the conversion to Markdown strips every
    // tag that it has no rule for, `<img>` included.
    return { tidied, text: htmlToMarkdown(value), hasPictures: value.includes('<img') }
  }
  // Whatever fails while tidying or converting ends in the same advice to the user. A failed
  // import of the modules above isn't caught here and keeps its own error.
  const converted = await convert().catch(() => {
    throw new Refused('Не удалось прочитать файл. Сохраните его в Word как .docx')
  })
  // The Markdown is trimmed, so a document of blank paragraphs or nothing but pictures arrives
  // here as an empty string.
  if (!converted.text) throw new Refused('Не удалось извлечь текст из документа')
  return converted
}

interface LegalDocumentPanelProps {
  club: Pick<Tables<'clans'>, 'id'>
  docType: ClubLegalDocument['doc_type']
  description: string
  /**
   * Undefined until the document is first stored; saving then inserts a row instead of updating
   * one.
   */
  document: ClubLegalDocument | undefined
  /** What holds until the owner has worded it himself, and again when he leaves the text empty. */
  standard: string
}

/** One of the club's documents: typed, or taken from a Word file, and shown as players will read it. */
export function LegalDocumentPanel(props: LegalDocumentPanelProps) {
  const { club, docType, description, document, standard } = props
  // Only the view changes with this. The text stays in the form, so going to the preview and back
  // loses nothing.
  const [isPreview, setIsPreview] = useState(false)
  const form = useSubmitForm({
    of: docType,
    stored: { content_md: document?.content_md || standard, file_url: document?.file_url ?? null },
    // Ignores the changes and takes the full values, because text and file address are written
    // together. A text of spaces alone is replaced by the standard one. `document` guards against
    // overwriting: if version 3 was loaded and somebody else has since stored version 4, the
    // update finds no row with version 3 and the saving is refused.
    submit: (_, { content_md, file_url }) =>
      saveLegalDocument(
        club.id,
        docType,
        { content_md: content_md.trim() ? content_md : standard, file_url },
        document,
      ),
    reloads: [legalDocumentsKey(club.id)],
    // `version` is what the saving returned from the database, not a number counted up here.
    done: (version) => `${titleOfDocument(docType)} сохранена (v${version})`,
    failed: 'Ошибка сохранения',
  })
  const [importFile, isImporting] = useWrite(
    async (file: File) => {
      const { text, tidied, hasPictures } = await readWordFile(file)
      const place = { bucket: 'legal-docs', folder: `${club.id}/${docType}`, rules: WORD } as const
      // The upload is awaited before `set` is called, so if reading or uploading fails, the text
      // typed so far stays in the form. Text and file address change in one step and always come
      // from the same file.
      form.set({ content_md: text, file_url: await uploadFile(tidied, place) })
      return [
        `Документ "${file.name}" загружен и сконвертирован`,
        hasPictures ? 'Картинки есть только в оригинальном файле' : '',
      ] as const
    },
    { done: (message) => message, failed: 'Ошибка обработки файла' },
  )
  // Follows the form, so a newly imported file can be downloaded before it is saved. The address
  // passes through `safeLink` first, and without a result no link is shown.
  const original = safeLink(form.values.file_url, location.href)
  return (
    <Card
      title={titleOfDocument(docType)}
      caption={description}
      actions={
        <Group gap="sm">
          {document && <Badge>v{document.version}</Badge>}
          <Button
            variant="default"
            leftSection={isPreview ? <Pencil size={18} /> : <Eye size={18} />}
            onClick={() => setIsPreview(!isPreview)}
          >
            {isPreview ? 'Редактор' : 'Предпросмотр'}
          </Button>
        </Group>
      }
    >
      <SubmitForm form={form} action="Сохранить">
        {isPreview ? (
          <div className={classes.preview}>
            <Markdown>{form.values.content_md.trim() ? form.values.content_md : standard}</Markdown>
          </div>
        ) : (
          <Stack gap="md">
            <FileDrop
              accept=".docx"
              icon={FileUp}
              invitation="Загрузить .docx"
              busy={isImporting && 'Читаем документ…'}
              onFile={importFile}
            />
            <Textarea
              label="Содержание (Markdown)"
              description="Поддерживается Markdown: # заголовки, **жирный**, *курсив*, - списки, 1. нумерация. Или загрузите .docx файл — он будет автоматически сконвертирован."
              inputWrapperOrder={['label', 'input', 'description', 'error']}
              placeholder={standard}
              rows={18}
              classNames={{ input: classes.text }}
              {...form.field('content_md', 200_000)}
            />
            {original && (
              <Anchor href={original} target="_blank" rel="noopener noreferrer">
                Скачать оригинальный файл
              </Anchor>
            )}
          </Stack>
        )}
      </SubmitForm>
      <Text size="sm" c="dimmed">
        {document
          ? `Обновлено: ${formatDateTime(document.updated_at)}`
          : 'Ещё не сохранён: игроков о нём не спрашивают'}
      </Text>
    </Card>
  )
}
