/*
 * Loads the texts a club gives to search engines and messengers and edits them in one form spread
 * over three tabs. ClubSeoSettings finds the club's address and waits for the stored row, then
 * SeoForm builds the form and hands the same form object to each tab. Previews, autofill and the
 * generated markup therefore work on the values as they stand on screen, saved or not. Writing to
 * the backend goes through the form's submit, which calls saveClubSeo.
 */
import { Button, Code, List, Stack, Textarea, TextInput } from '@mantine/core'
import { Braces, Search, Settings2, Share2, WandSparkles } from 'lucide-react'
import { findClubAddress } from '@/club/club-address.ts'
import { clubKey } from '@/club/served-club.ts'
import type { Tables } from '@/core/backend/database.types.ts'
import { PictureField } from '@/core/files/PictureField.tsx'
import { CountedInput } from '@/core/forms/CountedInput.tsx'
import { JsonField } from '@/core/forms/JsonField.tsx'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { LinkPreview, SearchPreview } from '@/core/seo/previews.tsx'
import { CopyField } from '@/ui/copying/CopyField.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { WaitingRows } from '@/ui/feedback/States.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { clubSeoKey, saveClubSeo, useClubSeo } from './queries.ts'
import { autofillClubSeo, type ClubSeoValues, DEFAULT_CLUB_SEO, generateClubSchemaMarkup } from './texts.ts'

type Club = Tables<'clans'>
/**
 * Can be undefined before the query has answered and null for a club that has stored nothing. Null
 * is a normal answer here, which is why QueryState is told that no result counts as empty: the
 * form must open for such a club too.
 */
type StoredSeo = ReturnType<typeof useClubSeo>['data']

/** How the club's site presents itself to search engines, and as a link in messengers. */
export default function ClubSeoSettings({ club }: { club: Club }) {
  // May be missing. The copy field is then left out, so that nobody copies an address that isn't
  // theirs, while the form gets an example address to fill its previews and the markup
  // placeholder.
  const address = findClubAddress(club, location)
  return (
    <Stack gap="lg">
      <SectionHeading
        level={1}
        title="SEO настройки"
        caption="Настройте мета-теги для поисковиков и соцсетей"
      />
      {address && <CopyField label="Домен клуба" value={address} />}
      <QueryState
        query={useClubSeo(club.id)}
        waiting={<WaitingRows />}
        failed="Ошибка загрузки SEO данных"
        isEmpty={() => false}
      >
        {(seo) => <SeoForm club={club} seo={seo} address={address ?? 'https://club.example.ru'} />}
      </QueryState>
    </Stack>
  )
}

/**
 * Turns nullable columns into the strings that text inputs need, so a missing row gives a blank
 * form with 'index, follow' for robots. The ?? replaces null and undefined but keeps a stored
 * empty string. The markup stays null instead of becoming '', because it is an object and not a
 * text; its cast narrows the wider Json type of the column.
 */
const valuesOf = (seo: StoredSeo): ClubSeoValues => ({
  meta_title: seo?.meta_title ?? '',
  meta_description: seo?.meta_description ?? '',
  meta_keywords: seo?.meta_keywords ?? '',
  og_title: seo?.og_title ?? '',
  og_description: seo?.og_description ?? '',
  og_image: seo?.og_image ?? '',
  favicon_url: seo?.favicon_url ?? '',
  robots_directives: seo?.robots_directives ?? DEFAULT_CLUB_SEO.robots_directives,
  schema_markup: (seo?.schema_markup as object | null) ?? null,
})

/**
 * FieldsProps takes its form type from this hook, so a change to the fields here reaches the tabs
 * through the types. Two keys are reloaded after a save: the one useClubSeo reads under and the
 * one for the club itself, since these texts are read as part of the club.
 */
const useSeoForm = (clubId: string, seo: StoredSeo) =>
  useSubmitForm({
    stored: valuesOf(seo),
    // A partial set is enough: saveClubSeo leaves out of the row whatever is absent from the
    // changes.
    submit: (changes) => saveClubSeo(clubId, changes),
    reloads: [clubSeoKey(clubId), clubKey(clubId)],
    done: 'SEO настройки сохранены',
    failed: 'Ошибка сохранения',
  })

/**
 * Rendered from the callback of QueryState, so the form starts from the query's answer and not
 * from a blank that would have to be replaced later.
 */
function SeoForm({ club, seo, address }: { club: Club; seo: StoredSeo; address: string }) {
  const form = useSeoForm(club.id, seo)
  // Works from the current form values, so words typed but not yet saved count as filled and are
  // kept. With 'Наш клуб' typed as og_title and an empty meta_title, the first stays and the
  // second gets the standard title. A second click finds those texts filled and changes nothing
  // more.
  const autofill = () => {
    form.set((values) => autofillClubSeo(values, club))
    toast.success('Заполнено значениями по умолчанию')
  }
  // All tabs share one form, which is what lets the link preview on the second tab fall back to
  // texts typed on the first, and one save button cover the three of them.
  const fields = { form, club, address }
  return (
    <>
      <Button
        variant="default"
        leftSection={<WandSparkles size={18} />}
        onClick={autofill}
        style={{ alignSelf: 'start' }}
      >
        Автозаполнение
      </Button>
      <SubmitForm form={form} action="Сохранить">
        <PanelTabs
          label="SEO настройки"
          tabs={[
            { id: 'meta', label: 'Мета-теги', icon: Search, content: <MetaTags {...fields} /> },
            { id: 'og', label: 'Соцсети (OG)', icon: Share2, content: <OpenGraph {...fields} /> },
            { id: 'advanced', label: 'Расширенные', icon: Settings2, content: <Advanced {...fields} /> },
          ]}
        />
      </SubmitForm>
    </>
  )
}

/**
 * Each tab gets the whole form and not just its own fields, because OpenGraph also reads the meta
 * texts and Advanced builds the markup from both groups.
 */
interface FieldsProps {
  form: ReturnType<typeof useSeoForm>
  club: Club
  /** An example as long as the club has none of its own. */
  address: string
}

/**
 * The favicon goes into the club's own folder in the bucket. The sharing picture uses that same
 * folder, so the prefixes 'favicon' and 'og-image' are what tell the two apart.
 */
function MetaTags({ form, club, address }: FieldsProps) {
  // Read from the form, so the preview follows the typing. An empty field is '' and not null,
  // hence the || below: with ?? the sample words would not appear.
  const { meta_title, meta_description } = form.values
  return (
    <Stack gap="lg">
      <Card
        title="Мета-теги для поисковиков"
        caption="Как ваш клуб будет выглядеть в результатах поиска Яндекса и Google"
      >
        <CountedInput
          label="Title (заголовок страницы)"
          placeholder="Покерный клуб «Название» — турниры, рейтинги, расписание"
          limit={60}
          {...form.field('meta_title')}
        />
        <CountedInput
          label="Description (описание)"
          placeholder="Покерный клуб с регулярными турнирами. Рейтинговая система, расписание, фотогалерея."
          limit={160}
          rows={3}
          {...form.field('meta_description')}
        />
        <TextInput
          label="Keywords (ключевые слова)"
          placeholder="покер, покерный клуб, турниры, рейтинг, расписание"
          description="Через запятую. Яндекс учитывает keywords."
          {...form.field('meta_keywords')}
        />
        <PictureField
          label="Favicon (иконка сайта)"
          ratio="1"
          addressPlaceholder="https://club.example.ru/favicon.png"
          hint="URL иконки 32x32 или 192x192. Используется в браузере и закладках."
          place={{ bucket: 'club-pwa-icons', folder: club.id, prefix: 'favicon' }}
          {...form.field('favicon_url')}
        />
      </Card>
      <Card title="Предпросмотр в Яндексе">
        <SearchPreview
          order={['title', 'address', 'description']}
          title={meta_title || 'Заголовок страницы'}
          address={address}
          description={meta_description || 'Описание страницы будет отображаться здесь...'}
        />
      </Card>
    </Stack>
  )
}

/**
 * Takes pictures in the 1200 / 630 ratio, and the longestSide of 1200 given to the upload is the
 * long side of that ratio.
 */
function OpenGraph({ form, club, address }: FieldsProps) {
  // The preview falls back from the sharing text to the search text and then to a sample word: an
  // empty og_title with meta_title 'Туз' shows 'Туз'. This affects the display alone; og_title
  // stays empty in the form.
  const { og_title, og_description, og_image, meta_title, meta_description } = form.values
  return (
    <Stack gap="lg">
      <Card
        title="Open Graph теги"
        caption="Как ваш клуб выглядит при отправке ссылки в Telegram, VK, WhatsApp"
      >
        <TextInput label="OG Title (заголовок)" placeholder={club.name} {...form.field('og_title')} />
        <Textarea
          label="OG Description (описание)"
          placeholder="Покерный клуб. Присоединяйтесь к нашим турнирам!"
          rows={2}
          {...form.field('og_description')}
        />
        <PictureField
          label="OG Image (картинка-превью)"
          ratio="1200 / 630"
          addressPlaceholder="https://club.example.ru/og-image.png"
          hint="Рекомендуемый размер: 1200×630 px. Отображается при шаринге ссылки."
          place={{ bucket: 'club-pwa-icons', folder: club.id, prefix: 'og-image', longestSide: 1200 }}
          {...form.field('og_image')}
        />
      </Card>
      <Card title="Предпросмотр в Telegram / VK">
        <LinkPreview
          picture={og_image}
          address={address.replace(/^https?:\/\//, '')}
          title={og_title || meta_title || 'Заголовок'}
          description={og_description || meta_description || 'Описание...'}
        />
      </Card>
    </Stack>
  )
}

/**
 * Emptying the robots field doesn't leave the club without directives: saveClubSeo puts the
 * default back when it gets a blank there.
 */
function Advanced({ form, club, address }: FieldsProps) {
  // Replaces the markup whatever it held, unlike autofill, which keeps what is filled. Returning
  // schema_markup alone leaves the other fields as they are. The location is passed instead of the
  // address prop because that prop may be the example, which must not end up in the club's data;
  // without a real address the url becomes ''.
  const generate = () => {
    form.set((values) => ({ schema_markup: generateClubSchemaMarkup(values, club, location) }))
    toast.success('Schema.org сгенерирована')
  }
  // Serves as the placeholder of the markup field and is not a value of the form, so the example
  // address may appear in it.
  const example = {
    '@context': 'https://schema.org',
    '@type': 'Organization',
    name: club.name,
    url: address,
  }
  return (
    <Stack gap="lg">
      <Card
        title="Расширенные настройки"
        caption="robots, schema.org и другие настройки для продвинутого SEO"
      >
        <TextInput
          label="Robots (директивы для поисковиков)"
          placeholder="index, follow"
          description={
            <>
              По умолчанию <Code>index, follow</Code>. Используйте <Code>noindex, nofollow</Code> чтобы скрыть
              от поиска.
            </>
          }
          {...form.field('robots_directives')}
        />
        <JsonField
          label="Schema.org JSON-LD разметка"
          placeholder={JSON.stringify(example, null, 2)}
          description="Структурированные данные для расширенных сниппетов в поиске. Оставьте пустым для автогенерации."
          rows={8}
          {...form.field('schema_markup')}
        />
        <Button
          variant="default"
          leftSection={<Braces size={18} />}
          onClick={generate}
          style={{ alignSelf: 'start' }}
        >
          Сгенерировать Schema.org
        </Button>
      </Card>
      <Card title="Советы по SEO для Яндекса:">
        <List size="sm">
          <List.Item>Title до 60 символов с ключевым словом в начале</List.Item>
          <List.Item>Description 120-160 символов, описывающий содержание</List.Item>
          <List.Item>Keywords через запятую (Яндекс их учитывает)</List.Item>
          <List.Item>OG-картинка 1200×630 px для красивого превью при шаринге</List.Item>
          <List.Item>Уникальный контент на страницах клуба</List.Item>
          <List.Item>robots.txt и sitemap.xml генерируются автоматически</List.Item>
        </List>
      </Card>
    </Stack>
  )
}
