/*
 * Edits the ids, verification codes, scripts and privacy switches used for tracking, and generates
 * a snippet from them. SeoTrackingSettings waits for the stored settings and hands them to
 * TrackingForm, which creates one form state shared by all four tabs. The input tabs write into
 * that state and the code tab reads from it, so the snippet reflects edits before they are saved.
 * Asking the analyzer for advice is separate from saving.
 */
import { Button, Code, Stack, Switch, Text, Textarea, TextInput } from '@mantine/core'
import { ChartColumn, Check, Code as CodeIcon, Copy, FileCode, ShieldCheck, Sparkles } from 'lucide-react'
import { valuesOfKeys } from '@/core/forms/key-values.ts'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { useCopying } from '@/ui/copying/use-copying.ts'
import { BusyButton } from '@/ui/feedback/BusyButton.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { CardGrid } from '@/ui/surfaces/CardGrid.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { SeoAdvice } from './SeoAdvice.tsx'
import {
  buildTrackingSnippet,
  listTracking,
  TRACKING_DEFAULTS,
  TRACKING_SETTINGS,
  type TrackingKey,
  type TrackingValues,
} from './tracking.ts'
import { useSeoAnalysis } from './use-seo-analysis.ts'
import { type StoredTracking, saveTracking, TRACKING_KEY, useTracking } from './use-tracking.ts'

/**
 * Describes one text input and the card around it, so that a new id can be offered by adding an
 * entry to a list below rather than new markup.
 */
interface IdField {
  /**
   * Doubles as the name of the form value: the input is bound through form.field(id), so it has to
   * be a key of TrackingValues.
   */
  id: TrackingKey
  /** The service that has given the id. */
  title: string
  label: string
  placeholder: string
  /**
   * Tells the administrator where the service shows the id; it appears as the input's description.
   */
  where: string
}

/**
 * Serves as the placeholder of both verification fields and doesn't enter the form's values.
 */
const SAMPLE_CODE = 'a1b2c3d4e5f6a7b8c9d0e1f2a3b4c5d6'

/**
 * The entries of the analytics tab, one card each. The placeholders show the expected shape, such
 * as the "G-" and "GTM-" prefixes; this component doesn't check what is typed against them.
 */
const COUNTERS: IdField[] = [
  {
    id: 'google_analytics_id',
    title: 'Google Analytics 4',
    label: 'Measurement ID',
    placeholder: 'G-XXXXXXXXXX',
    where: 'Найти в Google Analytics → Администрирование → Информация об отслеживании',
  },
  {
    id: 'google_tag_manager_id',
    title: 'Google Tag Manager',
    label: 'Container ID',
    placeholder: 'GTM-XXXXXXX',
    where: 'Найти в Google Tag Manager при создании контейнера',
  },
  {
    id: 'yandex_metrica_id',
    title: 'Яндекс.Метрика',
    label: 'Номер счётчика',
    placeholder: '12345678',
    where: 'Найти в Яндекс.Метрике после создания счётчика',
  },
  {
    id: 'facebook_pixel_id',
    title: 'Facebook Pixel',
    label: 'Pixel ID',
    placeholder: '123456789012345',
    where: 'Найти в Facebook Business Manager → Events Manager',
  },
]

/**
 * The entries of the verification tab. The hints ask for the bare code without its meta tag.
 */
const CONFIRMATIONS: IdField[] = [
  {
    id: 'google_search_console_verification',
    title: 'Google Search Console',
    label: 'Код верификации',
    placeholder: SAMPLE_CODE,
    where: 'Только код без meta тега. Найти в Search Console → Настройки → Подтверждение права собственности',
  },
  {
    id: 'yandex_webmaster_verification',
    title: 'Яндекс.Вебмастер',
    label: 'Код верификации',
    placeholder: SAMPLE_CODE,
    where: 'Только код без meta тега. Найти в Яндекс.Вебмастер при добавлении сайта',
  },
]

/** The ids of counters and searches, and the text that puts them into the site's pages. */
export const SeoTrackingSettings = () => (
  <QueryState
    query={useTracking()}
    waiting={<WaitingRows label="Загрузка..." />}
    failed="Не удалось загрузить настройки отслеживания"
    isEmpty={() => false}
  >
    {(stored) => <TrackingForm stored={stored} />}
  </QueryState>
)

/**
 * Ties the form to its storage: the stored settings, with TRACKING_DEFAULTS at hand, give the
 * starting values, saveTracking writes them, and TRACKING_KEY names what is reloaded afterwards.
 */
const useTrackingForm = (stored: StoredTracking) =>
  useSubmitForm<TrackingValues, unknown>({
    stored: valuesOfKeys(TRACKING_SETTINGS, stored, TRACKING_DEFAULTS),
    submit: saveTracking,
    reloads: [TRACKING_KEY],
    done: ['Сохранено!', 'Настройки отслеживания успешно сохранены'],
    failed: 'Не удалось сохранить настройки отслеживания',
  })

/**
 * Derived from the hook, so the tab components that receive the form stay in step when its options
 * or values change.
 */
type TrackingFormState = ReturnType<typeof useTrackingForm>

/**
 * Stands apart from SeoTrackingSettings because its hooks need the stored settings, which exist
 * once the query has delivered them. The query's isEmpty returns false, so settings without
 * content still lead to this form rather than an empty state.
 */
function TrackingForm({ stored }: { stored: StoredTracking }) {
  const form = useTrackingForm(stored)
  const { reply, analyse, isAnalysing } = useSeoAnalysis({
    done: ['AI анализ завершен', 'Получены рекомендации по настройке трекинга'],
    failed: 'Ошибка AI анализа',
    refusal: 'Не удалось провести анализ трекинга',
  })
  // Passes the analyzer the values now in the form along with the stored ones, so advice can be
  // asked for before saving. The slug names the kind of request, not a page, and competitors is
  // empty because they have no part in this question.
  const askForAdvice = () =>
    analyse({
      pageSlug: 'tracking_analysis',
      url: location.origin,
      content: `Analyze tracking setup: ${listTracking(form.values, stored)}`,
      keywords: 'tracking, analytics, yandex metrica, google analytics',
      competitors: '',
    })
  // The advice button and the reply stand outside SubmitForm, apart from saving. Saving is blocked
  // until a value has changed. The four tabs lie inside one SubmitForm, so a single save covers
  // edits made on several of them.
  return (
    <Stack gap="lg">
      <SectionHeading
        title="SEO отслеживание и аналитика"
        caption="Настройка кодов отслеживания и верификации поисковых систем"
      >
        <BusyButton
          icon={Sparkles}
          label="Анализ с AI"
          busyLabel="Анализирую..."
          isBusy={isAnalysing}
          onClick={askForAdvice}
        />
      </SectionHeading>
      <Text c="dimmed">
        Сейчас посетители видят из этих настроек только уведомление о cookies. Коды и скрипты сайт хранит, но
        в страницы не вставляет: готовый текст для них стоит на вкладке «Код».
      </Text>
      <SubmitForm form={form} action="Сохранить настройки" isBlocked={!form.isChanged}>
        <PanelTabs
          label="Отслеживание"
          tabs={[
            {
              id: 'analytics',
              label: 'Аналитика',
              icon: ChartColumn,
              content: <Ids fields={COUNTERS} form={form} />,
            },
            {
              id: 'verification',
              label: 'Верификация',
              icon: ShieldCheck,
              content: <Ids fields={CONFIRMATIONS} form={form} />,
            },
            {
              id: 'custom',
              label: 'Пользовательские',
              icon: CodeIcon,
              content: <OwnScripts form={form} />,
            },
            { id: 'preview', label: 'Код', icon: FileCode, content: <Snippet values={form.values} /> },
          ]}
        />
      </SubmitForm>
      {reply && (
        <SeoAdvice
          reply={reply}
          title="AI Рекомендации по трекингу"
          analysisTitle="Анализ текущих настроек:"
          recommendationsTitle="Рекомендации:"
        />
      )}
    </Stack>
  )
}

/**
 * Renders one card per entry for both the analytics and the verification tab. The binding from
 * form.field is spread last, so it would win over a prop of the same name set before it.
 */
const Ids = ({ fields, form }: { fields: IdField[]; form: TrackingFormState }) => (
  <CardGrid items={fields} minWidth="24rem">
    {({ id, title, label, placeholder, where }) => (
      <Card title={title}>
        <TextInput label={label} placeholder={placeholder} description={where} {...form.field(id)} />
      </Card>
    )}
  </CardGrid>
)

/**
 * Holds the free script fields and the privacy switches. Both local helpers close over form, so
 * they return elements directly instead of being components that need it passed in.
 */
function OwnScripts({ form }: { form: TrackingFormState }) {
  // The placeholder is wrapped in script tags to show that the field takes whole tags and not bare
  // JavaScript. The last argument is the comment inside that sample.
  const scripts = (id: TrackingKey, label: string, description: string, placeholder: string) => (
    <Textarea
      label={label}
      description={description}
      placeholder={`<script>\n  // ${placeholder}\n</script>`}
      rows={6}
      styles={{ input: { fontFamily: 'monospace' } }}
      {...form.field(id)}
    />
  )
  // Tracking values are kept as text, so the switch converts both ways: it is on for exactly
  // "true", and a click writes "true" or "false". An empty or other value shows as off.
  const privacy = (id: TrackingKey, label: string, description: string) => (
    <Switch
      label={label}
      description={description}
      checked={form.values[id] === 'true'}
      onChange={({ currentTarget }) => form.set({ [id]: String(currentTarget.checked) })}
    />
  )
  return (
    <>
      <Card title="Пользовательские скрипты">
        {scripts(
          'custom_head_scripts',
          'Скрипты для <head>',
          'Скрипты будут добавлены в раздел <head> всех страниц, когда вы вставите туда готовый текст с вкладки «Код»',
          'Скрипты для head',
        )}
        {scripts(
          'custom_body_scripts',
          'Скрипты для <body>',
          'Скрипты будут добавлены в конец <body> всех страниц, когда вы скопируете их туда',
          'Скрипты для body',
        )}
      </Card>
      <Card title="Настройки приватности">
        {privacy(
          'cookie_consent_enabled',
          'Уведомление о cookies',
          'Показывать уведомление о использовании cookies: на страницах для посетителей, пока его не закроют',
        )}
        {privacy(
          'gdpr_compliant',
          'GDPR совместимость',
          'Соблюдение требований GDPR для европейских пользователей. Это пометка: страницы от неё не меняются',
        )}
      </Card>
    </>
  )
}

/**
 * Rebuilds the snippet from the current values on each render, so it needs no state of its own
 * beyond the copy mark.
 */
function Snippet({ values }: { values: TrackingValues }) {
  // Has to run before the early return below, since React requires the same hooks in the same
  // order on each render.
  const [isCopied, copy] = useCopying()
  const snippet = buildTrackingSnippet(values)
  // An empty snippet means there is nothing to generate yet, so a notice replaces the card and its
  // copy button.
  if (!snippet) return <EmptyState icon={FileCode} title="Настройте коды отслеживания для генерации" />
  // This card is drawn inside the settings form. Mantine's Button has the type "button" by
  // default, so copying doesn't submit the form.
  return (
    <Card
      title="Сгенерированный код отслеживания"
      caption="Скопируйте его в <head> страниц: сам сайт эти коды не вставляет"
    >
      <Code block>{snippet}</Code>
      <Button
        variant="default"
        style={{ alignSelf: 'start' }}
        leftSection={isCopied ? <Check size={18} /> : <Copy size={18} />}
        onClick={() => copy(snippet, null)}
      >
        Скопировать код
      </Button>
    </Card>
  )
}
