/*
 * Turns typed parameters into schema.org markup, shows it as JSON and lets the user copy, download
 * or store it. The first tab picks a type and edits its parameters; the markup then comes either
 * from merging them into the type's template or from the AI analysis. Both ways end in the same
 * `markup` state, which the preview tab reads. `Parameters` holds no state of its own but reads
 * and rewrites the tree that the generator keeps. The preview stays empty until there is both a
 * type and markup.
 */
import { Button, Code, Group, Text, Textarea, TextInput } from '@mantine/core'
import {
  Building2,
  CircleHelp,
  Copy,
  Download,
  Eye,
  FileCode,
  type LucideIcon,
  MapPin,
  Newspaper,
  Save,
  Sparkles,
  Star,
  Trophy,
} from 'lucide-react'
import { useState } from 'react'
import type { Json } from '@/core/backend/database.types.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { copyText } from '@/ui/copying/clipboard.ts'
import { saveFile } from '@/ui/copying/save-file.ts'
import { useLasting } from '@/ui/dialogs/left.ts'
import { BusyButton } from '@/ui/feedback/BusyButton.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import classes from './SchemaMarkupGenerator.module.css'
import { readParameter, SCHEMA_FIELDS, writeParameter } from './schema-fields.ts'
import { type Markup, mergeSchemaParameters, SCHEMA_TYPES, type SchemaTypeId } from './schema-types.ts'
import { replaceSEOData, SEO_RECORDS_KEY } from './use-cms-seo.ts'
import { useSeoAnalysis } from './use-seo-analysis.ts'

/**
 * Taken from the constant itself, so the type follows whatever entries `SCHEMA_TYPES` lists.
 */
type SchemaType = (typeof SCHEMA_TYPES)[number]

/**
 * `Record` over the ids makes the compiler ask for an icon as soon as a new schema type is added.
 */
const ICONS: Record<SchemaTypeId, LucideIcon> = {
  organization: Building2,
  event: Trophy,
  local_business: MapPin,
  review: Star,
  faq: CircleHelp,
  article: Newspaper,
}

/** Structured data about the club, its tournaments and texts, to be put into pages by hand. */
export function SchemaMarkupGenerator() {
  // Controlled here rather than inside `PanelTabs`, because the button that announces finished
  // markup has to switch to the preview as well.
  const [part, setPart] = useState('generator')
  // Holds the very entry of `SCHEMA_TYPES`, not a copy or an id: the list marks the chosen row by
  // `row === type`.
  const [type, setType] = useLasting<SchemaType | undefined>('schema', undefined)
  // One tree for all schema types. What was typed for one type stays when another is chosen, and
  // takes part in the merge there too.
  const [parameters, setParameters] = useLasting<Markup>('markup', {})
  // Undefined until the first generation. It is a result and not a live view: editing parameters
  // afterwards leaves it as it is until one of the two buttons is pressed again.
  const [markup, setMarkup] = useState<object>()
  // Capitalised because JSX takes a lower-case tag for an HTML element. It is undefined while no
  // type is chosen.
  const TypeIcon = type && ICONS[type.id]

  const { analyse, isAnalysing } = useSeoAnalysis({
    done: ['AI Schema сгенерирована!', 'Структурированные данные созданы с помощью AI'],
    failed: 'Ошибка AI генерации',
    refusal: 'Не удалось сгенерировать schema с помощью AI',
    wants: 'schema',
  })
  // Takes the type as an argument because the state may still be undefined, while the button that
  // calls this exists only once a type is chosen. The request reuses the page analysis: a made-up
  // slug such as `schema_faq` stands where a page's would, and the typed parameters travel as JSON
  // inside the prompt. The template isn't sent.
  const askForMarkup = async ({ id, name }: SchemaType) => {
    const reply = await analyse({
      pageSlug: `schema_${id}`,
      url: location.origin,
      content: `Generate schema markup for ${name} with the following data: ${JSON.stringify(parameters)}. Return only valid JSON schema.org markup.`,
      keywords: `schema markup, ${name}`,
      competitors: '',
    })
    // Without a schema in the reply the earlier markup stays. On success the tab doesn't change by
    // itself; the button leading to the preview appears instead.
    if (reply?.recommendations?.schema) setMarkup(reply.recommendations.schema)
  }

  return (
    <>
      <SectionHeading
        title="Schema Markup генератор"
        caption="Создайте структурированные данные для лучшего понимания контента поисковыми системами"
      />
      <Text c="dimmed">
        Сейчас сайт хранит разметку, но в страницы не вставляет: её можно скопировать. О своих страницах он
        рассказывает поисковикам сам.
      </Text>
      <PanelTabs
        label="Schema Markup"
        value={part}
        onChange={setPart}
        tabs={[
          {
            id: 'generator',
            label: 'Генератор',
            icon: FileCode,
            content: (
              <div className={classes.generator}>
                <Card title="Выберите тип Schema">
                  <RowList rows={SCHEMA_TYPES}>
                    {(row) => {
                      const Icon = ICONS[row.id]
                      return (
                        <Row
                          key={row.id}
                          leading={<Icon size={20} aria-hidden />}
                          title={row.name}
                          caption={row.description}
                          isSelected={row === type}
                          onClick={() => setType(row)}
                        />
                      )
                    }}
                  </RowList>
                </Card>
                {type && (
                  <Card
                    title={`Настройка ${type.name}`}
                    leading={TypeIcon && <TypeIcon size={20} aria-hidden />}
                  >
                    <Parameters type={type.id} parameters={parameters} onChange={setParameters} />
                    <Group>
                      <Button onClick={() => setMarkup(mergeSchemaParameters(type.template, parameters))}>
                        Сгенерировать Schema
                      </Button>
                      <BusyButton
                        icon={Sparkles}
                        label="Сгенерировать с AI"
                        busyLabel="Генерирую с AI..."
                        isBusy={isAnalysing}
                        onClick={() => askForMarkup(type)}
                      />
                      {markup && (
                        <Button variant="subtle" onClick={() => setPart('preview')}>
                          Разметка готова: посмотреть
                        </Button>
                      )}
                    </Group>
                  </Card>
                )}
              </div>
            ),
          },
          {
            id: 'preview',
            label: 'Предпросмотр',
            icon: Eye,
            content:
              type && markup ? (
                <MarkupPreview type={type} markup={markup} />
              ) : (
                <EmptyState icon={FileCode} title="Сгенерируйте schema разметку для предпросмотра" />
              ),
          },
        ]}
      />
    </>
  )
}

interface ParametersProps {
  type: SchemaTypeId
  /**
   * The whole tree, including values typed for other types; a field finds its own by path.
   */
  parameters: Markup
  /**
   * Receives the whole new tree, not just the field that changed.
   */
  onChange: (parameters: Markup) => void
}

function Parameters({ type, parameters, onChange }: ParametersProps) {
  // A type may have no fields of its own. It can still be generated, since the buttons stand
  // outside this component and the merge works with the template and whatever the tree already
  // holds.
  const fields = SCHEMA_FIELDS[type]
  if (!fields)
    return (
      <EmptyState
        icon={ICONS[type]}
        title="Выберите тип schema для настройки параметров"
        text="У этого типа своих полей нет: разметка возьмёт шаблон и то, что введено у других типов."
      />
    )
  return (
    <div className={classes.fields}>
      {fields.map(({ label, path, placeholder, isLong, type }) => {
        // Inside this callback `type` is the input's type and hides the schema type of the props.
        // The label serves as the React key, so labels within one schema type have to differ.
        const input = {
          label,
          placeholder,
          value: readParameter(parameters, path),
          // The parameter is typed by the one member it reads, so the same handler fits both the
          // input and the textarea.
          onChange: ({ currentTarget }: { currentTarget: { value: string } }) =>
            onChange(writeParameter(parameters, path, currentTarget.value)),
        }
        // Long fields ignore `type`, which a textarea doesn't have.
        return isLong ? (
          <Textarea key={label} {...input} rows={3} className={classes.long} />
        ) : (
          <TextInput key={label} {...input} type={type} />
        )
      })}
    </div>
  )
}

function MarkupPreview({ type, markup }: { type: SchemaType; markup: object }) {
  // Shown, copied and downloaded from this one string, so the three can't differ. Storing uses the
  // object instead, because the column takes JSON and not text.
  const text = JSON.stringify(markup, null, 2)
  const copy = async () => {
    // The toast waits for a truthy answer from `copyText`, so a copy that didn't succeed isn't
    // announced as done.
    if (await copyText(text, null))
      toast.success('Скопировано!', 'Schema разметка скопирована в буфер обмена')
  }
  // The record goes under a slug made from the type's id, `schema_event` for an event, the same
  // form that the AI request uses. The cast is needed because `markup` is typed as a bare object.
  // Reloading `SEO_RECORDS_KEY` lets lists of SEO records show the change.
  const [save, isSaving] = useWrite(
    () =>
      replaceSEOData({
        page_slug: `schema_${type.id}`,
        meta_title: `${type.name} Schema`,
        schema_markup: markup as Json,
      }),
    {
      done: ['Сохранено!', 'Schema разметка успешно сохранена'],
      failed: 'Не удалось сохранить schema разметку',
      reloads: [SEO_RECORDS_KEY],
    },
  )
  return (
    <Card title="Сгенерированная Schema разметка">
      <Group gap="sm">
        <Button variant="default" leftSection={<Copy size={18} />} onClick={copy}>
          Копировать
        </Button>
        <Button
          variant="default"
          leftSection={<Download size={18} />}
          onClick={() => saveFile(`${type.id}-schema.json`, text, 'application/json')}
        >
          Скачать
        </Button>
        <Button loading={isSaving} leftSection={<Save size={18} />} onClick={save}>
          Сохранить
        </Button>
      </Group>
      <Code block>{text}</Code>
    </Card>
  )
}
